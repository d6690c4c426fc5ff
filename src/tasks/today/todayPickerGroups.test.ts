/*
 * Checks how the picker groups open tasks under category names. Every row gives a search text and
 * the listed names, and the found groups are flattened to strings such as "Garden c a", so one
 * comparison covers the order of groups and of tasks.
 */
import { expect, test } from 'vitest'
import { testTask } from '../testTask.ts'
import { todayPickerGroups } from './todayPickerGroups.ts'

const category = (name: string) => ({ name, icon: 'lucide:Home' })
/**
 * Task c matches "shears" only through its description, and in another letter case.
 */
const tasks = [
  testTask({ id: 'a', title: 'Rake leaves', category: 'Garden', priority: 0 }),
  testTask({ id: 'b', title: 'Buy seeds', category: 'Deleted list' }),
  testTask({ id: 'c', title: 'Prune roses', category: 'Garden', priority: 2, description: 'sharp SHEARS' }),
  testTask({ id: 'd', title: 'Loose end', category: '' }),
]
const lists = ['Home', 'Garden']

// "loose" finds task d both times, but its empty category yields a group only when "General" is
// among the names.
test.each([
  { search: '', names: lists, groups: ['Garden c a', 'Deleted list b'] },
  { search: ' shears', names: lists, groups: ['Garden c'] },
  { search: 'nothing like it', names: lists, groups: [] },
  { search: 'loose', names: lists, groups: [] },
  { search: 'loose', names: [...lists, 'General'], groups: ['General d'] },
])('"$search" in $names', ({ search, names, groups }) => {
  const found = todayPickerGroups(tasks, names.map(category), search)
  expect(
    found.map((group) => [group.category.name, ...group.tasks.map((task) => task.id)].join(' ')),
  ).toEqual(groups)
})
