import { expect, it } from 'vitest'
import { ordinal, rewardLine, sessionTitle, suggestBreak, todaySessionLine } from './sessionWords.ts'

it('says what was done', () => {
  expect(sessionTitle(1)).toBe('1 minute of focus')
  expect(sessionTitle(7, { interrupted: true })).toBe('7 minutes is still focus')
  expect(todaySessionLine(3, 75)).toBe('3rd session today, 1h 15m so far')
  expect(todaySessionLine(0, 75)).toBe('1h 15m focused today')
  expect([1, 2, 4, 11, 12, 13, 21, 111, 122].map(ordinal).join(' ')).toBe(
    '1st 2nd 4th 11th 12th 13th 21st 111th 122nd',
  )
})

it('suggests a break that fits the session', () => {
  expect(suggestBreak(44, 7.4)).toEqual({ kind: 'break', minutes: 7, label: 'Take a 7-min break' })
  expect(suggestBreak(45, 7)).toEqual({ kind: 'eyeRest', minutes: 2, label: 'Rest your eyes (2 min)' })
})

it.each([
  [null, null],
  [{ coins: 5, xp: 10, note: null }, '+5 coins, +10 XP'],
  [{ coins: 5, xp: 0, note: null }, '+5 coins'],
  [{ coins: 0, xp: 10, note: 'Daily Limit reached' }, 'Daily coin limit reached, XP still counts'],
  [{ coins: 0, xp: 10, note: null }, '+10 XP'],
  [{ coins: 0, xp: 0, note: null }, null],
])('puts the reward %o into words', (reward, words) => {
  expect(rewardLine(reward)).toBe(words)
})
