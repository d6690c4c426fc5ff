import { expect, test } from 'vitest'
import { joinCopies } from './joinCopies.ts'

const work = { name: 'Work', icon: 'Briefcase' }

test.each([
  {
    name: 'members keep what either side changed, at any depth',
    base: { volume: 5, shown: { shelf: true, level: false } },
    ours: { volume: 9, shown: { shelf: true, level: true } },
    theirs: { volume: 5, shown: { shelf: false, level: false }, newer: 1 },
    joined: { volume: 9, shown: { shelf: false, level: true }, newer: 1 },
  },
  {
    name: 'the winner keeps a member that both changed',
    base: { a: 1 },
    ours: { a: 2 },
    theirs: { a: 3 },
    joined: { a: 2 },
  },
  {
    name: 'lists that never met hold the entries of both',
    ours: ['b', 'c'],
    theirs: ['a', 'b'],
    joined: ['a', 'b', 'c'],
  },
  {
    name: 'what one side removed stays removed',
    base: [1, 2, 3],
    ours: [2, 3, 4],
    theirs: [1, 2, 5],
    joined: [2, 5, 4],
  },
  {
    name: 'an entry that was removed on one side and changed on the other stays',
    base: [work],
    ours: [],
    theirs: [{ ...work, hue: 4 }],
    joined: [{ ...work, hue: 4 }],
  },
  {
    name: 'an entry that both added stands once, as the others know it',
    ours: [{ name: 'Work', icon: 'Folder' }],
    theirs: [work],
    joined: [work],
  },
  {
    name: 'our order holds where we changed it',
    base: [1, 2],
    ours: [2, 1],
    theirs: [1, 2, 3],
    joined: [2, 1, 3],
  },
  {
    name: 'their order holds where they did',
    base: [1, 2],
    ours: [1, 2, 3],
    theirs: [2, 1],
    joined: [2, 1, 3],
  },
  {
    name: "one day's answer takes nothing from another's",
    base: { day: 'Mon', energy: null },
    ours: { day: 'Tue', energy: null },
    theirs: { day: 'Mon', energy: 'low' },
    joined: { day: 'Tue', energy: null },
  },
])('$name', ({ base, ours, theirs, joined }) => {
  expect(joinCopies({ base, ours, theirs }, 'ours')).toEqual(joined)
})
