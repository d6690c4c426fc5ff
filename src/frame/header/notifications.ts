import type { Answer, InboxItem } from '@/friends/groveStore.tsx'
import type { BellMessage, DueSoonTask } from '../notices/bellMessage.ts'

export type GroveNotifications = {
  readonly items: readonly InboxItem[]
  readonly offline: boolean
  readonly busy: boolean
  readonly onRespond: (item: InboxItem, accept: boolean) => Promise<Answer>
  readonly onOpen: (item: InboxItem) => void
  readonly onAccept?: (item: InboxItem) => void
  readonly onDecline?: (item: InboxItem) => Promise<Answer>
  readonly onDismiss: (item: InboxItem) => void
}

/** What the layout hands to the bell. */
export type Notifications = {
  readonly tasks: readonly DueSoonTask[]
  /** Newest first. */
  readonly messages: readonly BellMessage[]
  readonly enabled: boolean
  readonly onDismissMessage: (id: number) => void
  readonly onClearMessages: () => void
  readonly onOpenTasks: () => void
  readonly onOpenSettings: () => void
  readonly grove: GroveNotifications | null
  /** Nothing rings now: a focus session runs, or the hours are quiet. */
  readonly calm: boolean
}
