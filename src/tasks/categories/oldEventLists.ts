import { readStored, syncedStore, writeStored } from '@/platform/index.ts'
import { categoriesKey, withoutUnusedEventLists, type TaskCategory } from './categories.ts'
import type { Task } from '../task.ts'

const doneKey = 'calendar_event_lists_cleaned'

/** Takes the two categories that an older calendar made for its events off the list, once on each PC. */
export function cleanOldEventLists(tasks: readonly Task[]): void {
  if (readStored(doneKey)) return
  let list: unknown
  try {
    list = JSON.parse(syncedStore.getRaw(categoriesKey) ?? '[]')
  } catch {
    return
  }
  if (Array.isArray(list)) {
    const kept = withoutUnusedEventLists(list as TaskCategory[], tasks)
    if (kept !== list) syncedStore.set(categoriesKey, kept)
  }
  writeStored(doneKey, '1')
}
