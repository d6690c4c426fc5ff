import type { Task } from '@/tasks/task.ts'

/** A message in the header's bell. It lives until it is dismissed or the page is reloaded. */
export type BellMessage = {
  /** Its creation time in ms. */
  readonly id: number
  readonly timestamp: Date
  readonly title: string
  readonly message: string
  readonly type: 'system'
  readonly subType: 'timer' | 'habit' | 'focus' | 'goal'
}

/** A task that is due soon, as the bell lists it; `timestamp` is its due time. */
export type DueSoonTask = Task & { readonly type: 'task'; readonly timestamp: string }
