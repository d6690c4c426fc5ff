// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { syncOff } from '@bridge/status.ts'
import { syncApi } from '@/platform/syncApi.ts'
import { categoriesValue } from './categoryList.ts'
import { dropOldCategories } from './oldCategories.ts'
import { testTask } from '../testTask.ts'

beforeEach(() => localStorage.clear())

const categoriesKey = categoriesValue.key
const stored = () => localStorage.getItem(categoriesKey)
const list = (...names: string[]) => JSON.stringify(names.map((name) => ({ name, icon: '' })))

test('the old event lists and the built-in categories go once, unless tasks use them', async () => {
  localStorage.setItem(categoriesKey, list('General', 'Work', 'Garden', 'Event', 'Meeting'))
  await dropOldCategories([testTask({ category: 'Meeting' }), testTask({ category: 'Work' })])
  expect(stored()).toBe(list('Work', 'Garden', 'Meeting'))
  await dropOldCategories([])
  expect(stored()).toBe(list('Work', 'Garden', 'Meeting'))
})

test('the list of an account keeps them, also after the sign-out: the user may have made them', async () => {
  localStorage.setItem(categoriesKey, list('Work', 'Meeting'))
  vi.spyOn(syncApi, 'status').mockResolvedValueOnce({ ...syncOff, state: 'synced' })
  await dropOldCategories([])
  await dropOldCategories([])
  expect(stored()).toBe(list('Work', 'Meeting'))
})

test('a list that cannot be read is left for another time', async () => {
  localStorage.setItem(categoriesKey, '[{"name"')
  await dropOldCategories([])
  expect(stored()).toBe('[{"name"')
  localStorage.setItem(categoriesKey, list('Event'))
  await dropOldCategories([])
  expect(stored()).toBe('[]')
})
