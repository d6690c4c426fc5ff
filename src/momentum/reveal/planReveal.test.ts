/*
 * Tests the planning of a reveal without drawing anything: which steps follow from the state and
 * the seen markers, and in which order. The helpers fill in an empty state and missing markers, so
 * each case names only what matters to it. The counting curve and the effects by rarity are
 * checked on their own.
 */
import { expect, it, test } from 'vitest'
import { easeOutCount, planReveal, rarityEffects, revealBeats, type RevealedState } from './planReveal.ts'

/**
 * The day is passed in as an argument, so no clock has to be faked.
 */
const today = '2026-03-11'
const state = (more: Partial<RevealedState> = {}): RevealedState => ({
  xp: 0,
  stats: {},
  badges: {},
  ...more,
})
/**
 * A marker left out becomes null, which for XP means a first visit.
 */
const types = (of: RevealedState, seen: { day?: string; xp?: number } = {}) =>
  revealBeats(planReveal(of, { day: seen.day ?? null, xp: seen.xp ?? null }, today)).map(({ type }) => type)

const streak = { stats: { showUpStreak: 3, bestShowUpStreak: 5, activeDays: [today] } }

test.each<[string, RevealedState, { day?: string; xp?: number }, string[], boolean]>([
  ['a first visit takes the XP as seen', state({ xp: 300 }), {}, [], true],
  ['a streak once a day', state(streak), { day: '2026-03-10', xp: 0 }, ['streak'], false],
  ['a streak already shown', state(streak), { day: today, xp: 0 }, [], false],
  ['more XP', state({ xp: 300 }), { xp: 290 }, ['xp'], false],
  ['less XP after something was undone', state({ xp: 280 }), { xp: 290 }, [], true],
])('%s', (_name, of, seen, beats, silently) => {
  expect(types(of, seen)).toEqual(beats)
  // The day can be null here, as the silent marking depends on the XP alone.
  expect(planReveal(of, { day: null, xp: seen.xp ?? null }, today).markXpSilently).toBe(silently)
})

it('opens three new badges one by one, the earliest first, and the others together', () => {
  const row = (unlocked_at: string, seen: 0 | 1 = 0) => ({ unlocked_at, seen })
  // Five of seven rows are new: `closer` is seen and the last id is not a known badge. `planner`
  // has no `seen` field and still counts as new.
  const beats = revealBeats(
    planReveal(
      state({
        badges: {
          'first-step': row('2026-03-05'),
          'ten-tasks': row('2026-03-04'),
          'early-bird': row('2026-03-03'),
          planner: { unlocked_at: '2026-03-02' },
          'big-day': row('2026-03-01'),
          closer: row('2026-03-01', 1),
          'of-a-newer-version': row('2026-03-01'),
        },
      }),
      { day: null, xp: 0 },
      today,
    ),
  )
  // By unlock day, the first three stand alone and the remaining two share a step.
  expect(
    beats.map((beat) =>
      beat.type === 'badge' ? beat.badge.id : beat.type === 'more' && beat.badges.map(({ id }) => id),
    ),
  ).toEqual(['big-day', 'planner', 'early-bird', ['ten-tasks', 'first-step']])
})

it('tells a level-up from a gain within the level', () => {
  const gain = (from: number, to: number) =>
    revealBeats(planReveal(state({ xp: to }), { day: null, xp: from }, today))[0]
  // 300 XP lies at 0.6 of level 2; 399 is still within that level, 450 is not.
  expect(gain(300, 450)).toMatchObject({ gain: 150, levelUp: true, before: { level: 2, progress: 0.6 } })
  expect(gain(300, 399)).toMatchObject({ levelUp: false, after: { level: 2 } })
})

it('counts fast at first and ends on the number', () => {
  // Halfway, 1 - 0.5 ** 3 = 0.875 gives 87.5, rounded to 88. Times outside 0 to 1 are clamped.
  expect([-1, 0, 0.5, 1, 2].map((time) => easeOutCount(0, 100, time))).toEqual([0, 0, 88, 100, 100])
})

// 'toString' exists on every object by inheritance and must not pass for a rarity.
it('makes more of rarer badges', () => {
  expect(
    ['common', 'rare', 'epic', 'legendary', 'toString'].map((rarity) => Object.values(rarityEffects(rarity))),
  ).toEqual([
    [false, false],
    [true, false],
    [true, true],
    [true, true],
    [false, false],
  ])
})
