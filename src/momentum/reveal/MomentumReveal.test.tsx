// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { settingsContext as SettingsContext, type SettingsValue } from '@/settings/SettingsProvider.tsx'
import { playCue } from '@/sound/cues.ts'
import { setArrivalOpen } from '@/ui/dialogs/overlayFlags.ts'
import { rewardService, type RewardsState } from '@/rewards/rewardService.ts'
import { RewardsContext, type RewardsValue } from '@/rewards/rewardsStore.tsx'
import { MomentumReveal } from './MomentumReveal.tsx'

/**
 * `vi.mock` factories are lifted above the rest of the module, so what they use must be hoisted
 * with them. Any mode but 'completed' lets the reveal show.
 */
const timer = vi.hoisted(() => ({ mode: 'idle' }))
vi.mock('@/timer/timerStore.tsx', () => ({
  useTimer: <T,>(pick: (value: typeof timer) => T) => pick(timer),
}))
// Everything but `playCue` stays real, so the tests can read the order of the cues without a sound
// being played.
vi.mock('@/sound/cues.ts', async (original) => ({ ...(await original<object>()), playCue: vi.fn() }))

const markBadgesSeen = vi.spyOn(rewardService, 'markBadgesSeen')
let hasReducedMotion = false

beforeEach(() => {
  vi.useFakeTimers()
  // With 300 XP seen and 450 in the default state, the plan holds a gain of 150, which leads from
  // level 2 to level 3.
  localStorage.setItem('momentum_xp_seen', '300')
  hasReducedMotion = false
  vi.stubGlobal('matchMedia', (query: string) => ({
    matches: query.includes('reduced-motion') && hasReducedMotion,
    addEventListener: () => undefined,
    removeEventListener: () => undefined,
  }))
  // The component chains `.catch` on the result, so the spy has to return a promise.
  markBadgesSeen.mockResolvedValue()
})
afterEach(() => {
  cleanup()
  // The flag is set from outside the rendered tree and outlives it; left open, it would hide the
  // dialog in the next test.
  act(() => setArrivalOpen(false))
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.clearAllMocks()
  localStorage.clear()
})

const today = () => dayKey(new Date())
/**
 * A streak not yet shown, one unseen badge and XP above the stored 300 make three steps: streak,
 * XP, badge.
 */
const stateWith = (xp: number) =>
  ({
    xp,
    stats: { showUpStreak: 4, bestShowUpStreak: 9, activeDays: [today()] },
    freezes: { held: 1, frozenDays: [], earned: [] },
    badges: { 'deep-dive': { badge_id: 'deep-dive', unlocked_at: '2026-03-01T09:00:00Z', seen: 0 } },
  }) as unknown as RewardsState

const page = (xp = 450, reveals = true) => (
  <SettingsContext value={{ settings: { momentum: { reveals } } } as unknown as SettingsValue}>
    <RewardsContext value={{ enabled: true } as unknown as RewardsValue}>
      <MomentumReveal state={stateWith(xp)} />
    </RewardsContext>
  </SettingsContext>
)

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))
const escape = () => fireEvent.keyDown(window, { key: 'Escape' })
/**
 * `act` lets React apply the state that the timers set before the next expectation looks at the
 * page.
 */
const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms))
/**
 * In order: the day of the streak marker, the XP marker, and how often badges were marked.
 */
const seen = () => [
  localStorage.getItem('momentum_streak_seen_day'),
  localStorage.getItem('momentum_xp_seen'),
  markBadgesSeen.mock.calls.length,
]
const cues = () => vi.mocked(playCue).mock.calls.map(([name]) => name)

it('keeps each step as seen once the user has passed it', () => {
  const { rerender } = render(page())
  expect(screen.getByLabelText('Step 1 of 3')).toBeTruthy()
  expect(seen()).toEqual([null, '300', 0])
  press('Continue')
  expect(seen()).toEqual([today(), '300', 0])
  press('Continue')
  expect(seen()).toEqual([today(), '450', 0])

  // What is earned meanwhile waits until the reveal is over.
  rerender(page(460))
  // The XP step stored its own target, 450. While steps remain, the newer 460 in the state is not
  // written.
  expect(seen()[1]).toBe('450')

  expect(document.activeElement?.textContent).toBe('Open')
  press('Open')
  expect(screen.getByText(/^Badge unlocked: Deep Dive/)).toBeTruthy()
  // The second cue follows 520 ms after the crate has opened.
  pass(520)
  expect(cues()).toEqual(['chestOpen', 'cardReveal'])
  expect(markBadgesSeen).not.toHaveBeenCalled()
  press('Done')
  expect(markBadgesSeen.mock.calls).toEqual([[['deep-dive']]])
  expect(screen.queryByRole('dialog')).toBeNull()
  // Once the steps are gone, the effect in the component stores the XP of the latest state, so the
  // 10 XP gained meanwhile are not announced later.
  expect(seen()[1]).toBe('460')
})

it('fills the ring of the old level and then rises to the new one', () => {
  render(page())
  press('Continue')
  const told = () => [
    screen.getByRole('img', { name: /^Level/ }).getAttribute('aria-label'),
    screen.getByText(/^You (are a|reached)/).textContent,
  ]
  // The ring takes on the new level at 1650 ms and the words change at 1750 ms: 1600 is before
  // both, 1660 between them, 1760 after both.
  pass(1600)
  expect(told()).toEqual(['Level 2', 'You are a Spark.'])
  pass(60)
  expect(told()).toEqual(['Level 3', 'You are a Steady Hand.'])
  pass(100)
  expect(told()).toEqual(['Level 3', 'You reached Steady Hand.'])
  expect(cues()).toEqual(['xpFill', 'levelUp'])
})

it('goes away for the start of the day and begins anew after it', () => {
  render(page())
  press('Continue')
  // Hiding unmounts the dialog, which clears its timers, so not even the XP cue due at 350 ms
  // plays. The steps stay in the parent while the place is lost with the dialog, hence step 1
  // again.
  act(() => setArrivalOpen(true))
  expect(screen.queryByRole('dialog')).toBeNull()
  pass(5000)
  expect(cues()).toEqual([])
  act(() => setArrivalOpen(false))
  expect(screen.getByLabelText('Step 1 of 3')).toBeTruthy()
})

it('passes a closed crate with Escape, which no other part of the page hears', () => {
  const heard = vi.fn()
  window.addEventListener('keydown', heard)
  render(page())
  escape()
  escape()
  expect(screen.getByRole('button', { name: 'Open' })).toBeTruthy()
  // The first two presses passed the streak and the XP. This one passes the crate unopened: its
  // badge counts as seen, and no chest is heard.
  escape()
  expect(markBadgesSeen.mock.calls).toEqual([[['deep-dive']]])
  expect(cues()).toEqual([])
  expect(heard).not.toHaveBeenCalled()
  window.removeEventListener('keydown', heard)
})

it('opens a crate by itself', () => {
  render(page())
  press('Continue')
  press('Continue')
  // Exactly the time that a closed crate waits before it opens without a press.
  pass(1100)
  expect(screen.getByRole('button', { name: 'Done' })).toBeTruthy()
})

it('sums everything up in silence under reduced motion', () => {
  // Must be set before rendering, because the dialog asks for the preference only once, when it
  // mounts.
  hasReducedMotion = true
  render(page())
  expect(screen.getByRole('dialog').textContent).toMatch(
    /^Since last time4 days in a row\.\+150 XP, you reached Steady Hand \(level 3\)\..*Deep Dive.*Done$/,
  )
  pass(5000)
  press('Done')
  // One press on the summary stores all three marks, as it stands for all the steps.
  expect(seen()).toEqual([today(), '450', 1])
  expect(cues()).toEqual([])
})

it('shows nothing with reveals off, and marks the badges seen after a while', () => {
  render(page(450, false))
  expect(screen.queryByRole('dialog')).toBeNull()
  // With no steps to wait for, the XP is marked as soon as the component has mounted.
  expect(localStorage.getItem('momentum_xp_seen')).toBe('450')
  // One millisecond short of the 2500 that the user gets to notice the badges on the page.
  pass(2499)
  expect(markBadgesSeen).not.toHaveBeenCalled()
  pass(1)
  // The timer calls without ids, so the service gets `undefined` instead of a list.
  expect(markBadgesSeen.mock.calls).toEqual([[undefined]])
})
