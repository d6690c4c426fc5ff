import { expect, test } from 'vitest'
import { findTrigger } from './triggers.ts'

test.each<[before: string, opens: string | null]>([
  ['/', 'blocks:'],
  ['a /head', 'blocks:head'],
  ['/heading 1', 'blocks:heading 1'],
  ['yes / ', null],
  ['yes / no', null],
  ['1 / 2', null],
  ['and/or', null],
  ['see [[two words', 'notes:two words'],
  ['[[done]]', null],
])('"%s" opens %s', (before, opens) => {
  const found = findTrigger(before, true)
  expect(found && `${found.kind}:${found.query}`).toBe(opens)
})
