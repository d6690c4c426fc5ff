// @vitest-environment happy-dom
import { render, screen } from '@testing-library/react'
import { subDays } from 'date-fns'
import { MemoryRouter } from 'react-router-dom'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { GoalHabits } from './GoalHabits.tsx'
import { habitService } from './habitService.ts'
import { HabitsProvider } from './habitsStore.tsx'

test("a goal's habits tell their streak in its own unit, and of today only where they are due", async () => {
  await openPageDatabase()
  // A Wednesday.
  const now = new Date(2026, 5, 3, 10)
  vi.useFakeTimers({ toFake: ['Date'], now })
  onTestFinished(() => void vi.useRealTimers())
  const add = (title: string, schedule_type: string, schedule_days: string | null = null) =>
    habitService.create({ title, schedule_type, schedule_days, weekly_target: 1, goal_id: 'g' })
  const swim = await add('Swim', 'weekly')
  for (const weeks of [1, 2, 3, 4]) await habitService.setLog(swim, subDays(now, 7 * weeks), 'done')
  await add('Run', 'weekdays', '6')
  await add('Stretch', 'daily')
  render(
    <HabitsProvider>
      <MemoryRouter>
        <GoalHabits goalId="g" />
      </MemoryRouter>
    </HabitsProvider>,
  )
  await screen.findByText('Swim')
  expect(screen.getAllByRole('listitem').map((row) => row.textContent)).toEqual([
    'Swim4-week streak',
    'RunSat',
    'StretchToday',
  ])
})
