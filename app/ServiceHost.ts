import type { DatabaseManager } from './database/DatabaseManager.ts'
import type { Shell } from './shell/Shell.ts'

/** What accounts, sync and Grove are given to work with. */
export type ServiceHost = {
  readonly shell: Shell
  readonly store: DatabaseManager
  /** Sends an event to every window. */
  readonly tell: (event: string, payload: unknown) => void
  /** Whether the user can see a window. */
  readonly isVisible: () => boolean
  /** Stops timers and requests when the application ends. */
  readonly onEnd: (stop: () => void | Promise<void>) => void
}
