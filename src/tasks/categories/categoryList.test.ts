// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { syncedStore } from '@/platform/syncedState.ts'
import { categoriesKey, hiddenCategoriesKey } from './categories.ts'
import { createCategoryList } from './categoryList.ts'

const category = (name: string) => ({ name, icon: 'lucide:Folder' })
const store = (...names: string[]) => syncedStore.set(categoriesKey, names.map(category))
const stored = () => (syncedStore.get(categoriesKey, []) as { name: string }[]).map((entry) => entry.name)
const usedIn = (...names: string[]) => names.map((name) => ({ category: name }))

beforeEach(() => localStorage.clear())

test('a deleted category stays away from its tasks, and Undo puts it back in its place', () => {
  store('Home', 'Garden', 'Work')
  const list = createCategoryList()
  list.remove('Garden')
  list.addUsedBy(usedIn('Garden', 'Inbox'))
  expect(stored()).toEqual(['Home', 'Work', 'Inbox'])

  list.restore(category('Garden'), 1)
  expect(stored()).toEqual(['Home', 'Garden', 'Work', 'Inbox'])
  expect(syncedStore.get(hiddenCategoriesKey)).toEqual([])
})

test('built-in categories without tasks go once', () => {
  store('General', 'Work', 'Garden')
  createCategoryList().pruneDefaults(usedIn('Work'))
  expect(stored()).toEqual(['Work', 'Garden'])

  store('General')
  createCategoryList().pruneDefaults([])
  expect(stored()).toEqual(['General'])
})

test('follows what others write, and keeps its list when that cannot be read', () => {
  store('Home')
  const list = createCategoryList()
  const stop = list.subscribe(() => undefined)
  store('Home', 'Goal of the year')
  expect(list.getList()).toHaveLength(2)
  syncedStore.setRaw(categoriesKey, '{broken')
  expect(list.getList()).toHaveLength(2)
  list.add(category('Work'))
  expect(stored()).toEqual(['Home', 'Goal of the year', 'Work'])
  stop()
})
