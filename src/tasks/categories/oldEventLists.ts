import { readStored, readStoredJson } from '@/platform/pageStorage.ts'
import { storedValue } from '@/store/storedValue.ts'
import type { Task } from '../task.ts'
import { withoutUnusedEventLists } from './categories.ts'
import { categoriesValue } from './categoryList.ts'

const cleaned = storedValue({
  key: 'calendar_event_lists_cleaned',
  fallback: '',
  parse: String,
  plainText: true,
})

/** Takes the two categories that an older calendar made for its events off the list, once on each PC. */
export function cleanOldEventLists(tasks: readonly Task[]): void {
  const { key } = categoriesValue
  const isUnreadable = readStored(key) !== null && readStoredJson(key) === undefined
  if (cleaned.get() || isUnreadable) return
  categoriesValue.set((list) => withoutUnusedEventLists(list, tasks))
  cleaned.set('1')
}
