// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { ProfileProvider } from '@/settings/profile.tsx'
import { dayAtNoon } from '../goalDays.ts'
import type { GoalListRow } from '../goal.ts'
import { GoalCard } from './GoalCard.tsx'

// Later tests need the real clock back, because the fake one would hold up their timers.
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

test('a card that stays open turns to the new day at midnight', () => {
  // Months count from 0, so this is 10 March, half a minute before midnight in local time.
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 23, 59, 30) })
  const goal = {
    id: 'shop',
    title: 'Open the print shop',
    deadline: dayAtNoon('2026-03-11'),
    last_activity_at: dayAtNoon('2026-03-01'),
    total_phases: 0,
  } as GoalListRow
  const actions = { onOpen: vi.fn(), onCompleteStep: vi.fn(), onSetStatus: vi.fn(), onDelete: vi.fn() }
  render(<GoalCard goal={goal} nextStep={undefined} {...actions} />, { wrapper: ProfileProvider })
  const words = () => screen.getByRole('article').textContent
  // `textContent` puts no space between elements, so the count of milestones runs straight into
  // the deadline.
  expect(words()).toMatch(/milestones1 day left/)
  // 31 seconds pass midnight by one. It is then 11 March, the day of the deadline and 10 days
  // after the last activity.
  act(() => void vi.advanceTimersByTime(31_000))
  expect(words()).toMatch(/Quiet for 10 days.*Target is today/)
})
