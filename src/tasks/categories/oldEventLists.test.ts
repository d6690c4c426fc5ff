// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { categoriesValue } from './categoryList.ts'
import { cleanOldEventLists } from './oldEventLists.ts'
import { testTask } from '../testTask.ts'

// The flag that the clean-up sets has to go as well, or the second test would stop at it.
beforeEach(() => localStorage.clear())

const categoriesKey = categoriesValue.key
const stored = () => localStorage.getItem(categoriesKey)
const list = (...names: string[]) => JSON.stringify(names.map((name) => ({ name, icon: '' })))

test('the old event lists go once, unless tasks use them', () => {
  localStorage.setItem(categoriesKey, list('Work', 'Event', 'Meeting'))
  cleanOldEventLists([testTask({ category: 'Meeting' })])
  expect(stored()).toBe(list('Work', 'Meeting'))
  // With no tasks, "Meeting" would now be dropped too; it stays because the first call has set the
  // flag.
  cleanOldEventLists([])
  expect(stored()).toBe(list('Work', 'Meeting'))
})

test('a list that cannot be read is left for another time', () => {
  localStorage.setItem(categoriesKey, '[{"name"')
  // Broken text returns before the flag is set, so the later call still does the work.
  cleanOldEventLists([])
  expect(stored()).toBe('[{"name"')
  localStorage.setItem(categoriesKey, list('Event'))
  cleanOldEventLists([])
  expect(stored()).toBe('[]')
})
