// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { syncedStore } from '@/store/syncedState.ts'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { createTasksStore } from '../createTasksStore.ts'
import type { Task } from '../task.ts'
import { testTask } from '../testTask.ts'
import { categoriesValue, categoryList as list, hiddenCategories } from './categoryList.ts'
import { useCategories, type CategoriesState } from './useCategories.ts'

const category = (name: string) => ({ name, icon: 'lucide:Folder' })
const store = (...names: string[]) =>
  syncedStore.setRaw(categoriesValue.key, JSON.stringify(names.map(category)))
const stored = () =>
  (JSON.parse(localStorage.getItem(categoriesValue.key)!) as { name: string }[]).map(({ name }) => name)
const usedIn = (...names: string[]) => names.map((name) => testTask({ category: name }))
const show = (tasks: readonly Task[]) => renderHook(useCategories, { initialProps: tasks })
const names = ({ categories }: CategoriesState) => categories.map(({ name }) => name)

beforeEach(() => localStorage.clear())
afterEach(cleanup)

test('a deleted category stays away from its tasks, and Undo puts it back in its place', () => {
  store('Home', 'Garden', 'Work')
  const { result } = show(usedIn('Garden', 'Inbox'))
  act(() => void list.remove('Garden'))
  expect(names(result.current)).toEqual(['Home', 'Work', 'Inbox'])

  act(() => void list.restore(category('Garden'), 1))
  expect(names(result.current)).toEqual(['Home', 'Garden', 'Work', 'Inbox'])
  expect(hiddenCategories.get()).toEqual([])
})

test('a new task stands on its list, also when the user had deleted that list', async () => {
  await openPageDatabase()
  store('Home', 'Inbox')
  list.remove('Inbox')
  const { value } = createTasksStore()
  // As the calendar does, which asks for no category
  await value.getState().addTask({ title: 'Call the bank', category: 'Inbox' })
  const { result } = show(value.getState().tasks)
  expect(names(result.current)).toEqual(['Home', 'Inbox'])
})

test('a task that comes before its category shows a stand-in, which is never stored and gives way to the real one', () => {
  store('Home')
  const { result, rerender } = show(usedIn('Summer', 'Inbox'))
  expect(names(result.current)).toEqual(['Home', 'Inbox', 'Summer'])
  expect(stored()).toEqual(['Home'])

  const summer = { name: 'Summer', icon: 'lucide:Plane', hue: 48 }
  act(() => void syncedStore.setRaw(categoriesValue.key, JSON.stringify([summer])))
  rerender([])
  expect(result.current.categories).toEqual([summer, category('Inbox')])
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
