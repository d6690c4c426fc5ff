/*
 * Checks the grouping of tasks by category for three searches. The helper turns each group into
 * its category name followed by task ids, so the order of groups and tasks counts too.
 */
import { expect, test } from 'vitest'
import { testTask } from './testTask.ts'
import { todayPickerGroups } from './todayPickerGroups.ts'

const category = (name: string) => ({ name, icon: 'lucide:Home' })
/**
 * Priority 2 puts c before a, and "Deleted list" is on a task but not among the categories passed
 * in.
 */
const tasks = [
  testTask({ id: 'a', title: 'Rake leaves', category: 'Garden', priority: 0 }),
  testTask({ id: 'b', title: 'Buy seeds', category: 'Deleted list' }),
  testTask({ id: 'c', title: 'Prune roses', category: 'Garden', priority: 2, description: 'sharp SHEARS' }),
  testTask({ id: 'd', title: 'Loose end', category: '' }),
]
const shown = (search: string) =>
  todayPickerGroups(tasks, [category('Home'), category('Garden')], search).map((group) => [
    group.category.name,
    ...group.tasks.map((task) => task.id),
  ])

test.each([
  [
    '',
    [
      ['Garden', 'c', 'a'],
      ['Deleted list', 'b'],
      ['General', 'd'],
    ],
  ],
  [' shears', [['Garden', 'c']]],
  ['nothing like it', []],
])('open tasks by category for the search "%s"', (search, groups) => {
  expect(shown(search)).toEqual(groups)
})
