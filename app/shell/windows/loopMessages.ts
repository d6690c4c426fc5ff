import type { MessagePort } from 'node:worker_threads'
import type { Handle } from './native.ts'

/** What the main thread and the thread that hears Windows' messages say to each other. */
export type Command =
  | {
      readonly kind: 'tray'
      readonly icon: string
      readonly tooltip: string
      readonly labels: readonly string[]
    }
  | { readonly kind: 'hotkey'; readonly id: number; readonly modifiers: number; readonly key: number }
  | { readonly kind: 'release'; readonly id: number }
  | { readonly kind: 'notice'; readonly title: string; readonly body: string }
  | { readonly kind: 'end' }

export type LoopEvent =
  | { readonly kind: 'up'; readonly window: Handle }
  | { readonly kind: 'taken'; readonly id: number; readonly taken: boolean }
  | { readonly kind: 'hotkey'; readonly id: number }
  | { readonly kind: 'menu'; readonly index: number }
  | { readonly kind: 'notice-click' }

export type LoopStart = {
  readonly port: MessagePort
  /** Becomes 1 when the loop has ended. */
  readonly ended: Int32Array
}

/** Tells the loop's window that commands wait at the port. */
export const COMMANDS_WAIT = 0x8001
