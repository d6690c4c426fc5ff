import { expect, test } from 'vitest'
import { parseJson } from '@/platform/pageStorage.ts'
import {
  categoriesFromNames,
  categoryHue,
  hueFromName,
  isCategoryNameTaken,
  resolveCategoryIcon,
  soundCategories,
  withCategoriesInUse,
  withCategoryAt,
  withoutUnused,
  type TaskCategory,
} from './categories.ts'

const list = (...names: string[]): TaskCategory[] => names.map((name) => ({ name, icon: '🦄' }))
const names = (categories: readonly TaskCategory[]) => categories.map((category) => category.name)

test.each([
  ['lucide:Rocket', 'Rocket'],
  ['lucide:Unheard', 'Folder'],
  ['📌', 'Folder'],
  ['✈️', 'Plane'],
  ['  ', 'Folder'],
  [null, 'Folder'],
  ['🦄', '🦄'],
])('the icon "%s" is drawn as %s', (reference, drawn) => {
  const icon = resolveCategoryIcon(reference)
  expect(icon.kind === 'icon' ? icon.name : icon.emoji).toBe(drawn)
})

test('a hue comes from the category, else from the name', () => {
  expect([
    hueFromName(''),
    hueFromName('A'),
    categoryHue({ hue: 0 }, 'A'),
    categoryHue({ name: 'A' }),
  ]).toEqual([0, 65, 0, 65])
})

test.each([
  [`[{"name":"Today's Focus"},{"name":"Work"},null,7]`, '["Old"]', ['Work']],
  ['[]', '["Old"]', []],
  ['not JSON', '["Old"]', ['Old']],
  [null, '{"a":1}', []],
])('the stored text %s with the older names %s gives %o', (stored, old, expected) => {
  const found = soundCategories(parseJson(stored)) ?? categoriesFromNames(parseJson(old))
  expect(names(found)).toEqual(expected)
})

test('tasks bring their categories along, except the ones the user deleted', () => {
  const known = list('Work')
  const tasks = ['Inbox', 'Work', '', null, 'Gone', 'Inbox'].map((category) => ({ category }))
  expect(names(withCategoriesInUse(known, tasks, ['Gone']))).toEqual(['Work', 'Inbox'])
  expect(withCategoriesInUse(known, [{ category: 'Work' }], [])).toBe(known)
  expect(names(withoutUnused(list('Work', 'Study', 'Mine'), ['Work', 'Study'], tasks))).toEqual([
    'Work',
    'Mine',
  ])
})

test('names are compared without their letter case', () => {
  expect(['work ', "today's focus", 'Home'].map((name) => isCategoryNameTaken(list('Work'), name))).toEqual([
    true,
    true,
    false,
  ])
})

test('a category comes back to its place, or to the end of a list that got shorter', () => {
  const [back] = list('B')
  expect(names(withCategoryAt(list('A', 'C'), back!, 1))).toEqual(['A', 'B', 'C'])
  expect(names(withCategoryAt(list('A'), back!, 4))).toEqual(['A', 'B'])
  expect(names(withCategoryAt(list('B'), back!, 0))).toEqual(['B'])
})
