import { expect, test } from 'vitest'
import { readList, writeList } from './rowTable.ts'

test.each([
  [
    'rows of one statement',
    [
      { id: 'a', title: 'Tea “x”', done: null },
      { id: 'b', title: '', done: 1 },
    ],
  ],
  [
    'columns in another order',
    [
      { a: 1, b: 2 },
      { b: 3, a: 4 },
    ],
  ],
  ['different columns', [{ a: 1 }, { b: 1 }, { a: 1, b: 2 }]],
  ['lists inside', [[1, 2], [3]]],
  ['plain values', ['a', null, 3]],
  ['one row among other things', [{ a: 1 }, null, [{ a: 1 }]]],
  ['nothing', []],
])('%s arrive as they were sent', (_, list) => {
  expect(readList(writeList(list))).toEqual(list)
})
