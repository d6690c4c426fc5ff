import { readStored, readStoredJson } from '@/platform/pageStorage.ts'
import { syncApi } from '@/platform/syncApi.ts'
import { isAlone } from '@/store/housekeeping.ts'
import { flag } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import { defaultCategoryNames, type Task } from '../task.ts'
import { withoutUnused } from './categories.ts'
import { categoriesValue } from './categoryList.ts'

const cleaned = storedValue({
  key: 'calendar_event_lists_cleaned',
  fallback: '',
  parse: String,
  plainText: true,
})

const defaultsPruned = storedValue({ key: 'task_default_categories_pruned', fallback: false, parse: flag })

/** An older calendar kept its events as tasks of these two categories. */
const eventLists = ['Event', 'Meeting']

/**
 * Takes the unused categories that older versions made by themselves off the list, once on each PC. In the list of an
 * account such a name may be one that the user has made on another PC, so that list stays as it is.
 */
export async function dropOldCategories(tasks: readonly Task[]): Promise<void> {
  const { key } = categoriesValue
  const isUnreadable = readStored(key) !== null && readStoredJson(key) === undefined
  if ((cleaned.get() && defaultsPruned.get()) || isUnreadable) return
  if (isAlone(await syncApi.status())) {
    if (!cleaned.get()) categoriesValue.set((list) => withoutUnused(list, eventLists, tasks))
    if (!defaultsPruned.get()) categoriesValue.set((list) => withoutUnused(list, defaultCategoryNames, tasks))
  }
  cleaned.set('1')
  defaultsPruned.set(true)
}
