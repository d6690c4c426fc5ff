// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { syncedStore } from '@/store/syncedState.ts'
import { categoriesValue, categoryList as list, hiddenCategories } from './categoryList.ts'

const category = (name: string) => ({ name, icon: 'lucide:Folder' })
const store = (...names: string[]) =>
  syncedStore.setRaw(categoriesValue.key, JSON.stringify(names.map(category)))
const stored = () =>
  (JSON.parse(localStorage.getItem(categoriesValue.key)!) as { name: string }[]).map(({ name }) => name)
const usedIn = (...names: string[]) => names.map((name) => ({ category: name }))

beforeEach(() => localStorage.clear())

test('a deleted category stays away from its tasks, and Undo puts it back in its place', () => {
  store('Home', 'Garden', 'Work')
  list.remove('Garden')
  list.addUsedBy(usedIn('Garden', 'Inbox'))
  expect(stored()).toEqual(['Home', 'Work', 'Inbox'])

  list.restore(category('Garden'), 1)
  expect(stored()).toEqual(['Home', 'Garden', 'Work', 'Inbox'])
  expect(hiddenCategories.get()).toEqual([])
})

test('built-in categories without tasks go once', () => {
  store('General', 'Work', 'Garden')
  list.pruneDefaults(usedIn('Work'))
  expect(stored()).toEqual(['Work', 'Garden'])

  store('General')
  list.pruneDefaults([])
  expect(stored()).toEqual(['General'])
})

test('follows what others write, and keeps its list when that cannot be read', () => {
  store('Home')
  store('Home', 'Goal of the year')
  expect(categoriesValue.get()).toHaveLength(2)
  syncedStore.setRaw(categoriesValue.key, '{broken')
  expect(categoriesValue.get()).toHaveLength(2)
  list.add(category('Work'))
  expect(stored()).toEqual(['Home', 'Goal of the year', 'Work'])
})
