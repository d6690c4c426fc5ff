// @vitest-environment happy-dom
import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Habit } from '@/habits/habit.ts'
import { buildCalendarDays } from './days/dayModel.ts'
import { testEvent } from './days/testEvent.ts'
import { CalendarMonthGrid } from './month/CalendarMonthGrid.tsx'
import { CalendarTimeGrid } from './timeGrid/CalendarTimeGrid.tsx'

test('a week says the day of what lasts all day and the habits of later days, too, and a month only what was done', () => {
  const now = new Date(2026, 2, 3, 12)
  const days = Array.from({ length: 7 }, (_, index) => new Date(2026, 2, 2 + index))
  const logs = [{ day: '2026-03-02', kind: 'done' }]
  const habits = [{ id: 'h', title: 'Read', schedule_type: 'weekdays', schedule_days: '1,2,3', logs }]
  const fair = testEvent({ title: 'Fair', start_at: days[3]!.toISOString(), end_at: null, all_day: 1 })
  const sources = {
    tasks: [],
    events: [fair],
    milestones: [],
    datedSteps: [],
    sessions: [],
    rest: [],
    goals: [],
  }
  const grid = {
    ...buildCalendarDays({ ...sources, habits: habits as unknown as readonly Habit[], days, now }),
    days,
    now,
    onItemClick: vi.fn(),
    onPickDay: vi.fn(),
    onDropExternal: vi.fn(),
  }
  const marks = () => screen.getAllByTitle(/habit/i).map(({ title }) => title)
  const done = ['Habits: 1 of 1 done', 'Habits: 0 of 1 done']

  const { unmount } = render(
    <CalendarTimeGrid
      {...grid}
      {...{ workStart: '09:00', workEnd: '18:00', revealed: null, drawAll: true }}
      {...{ onCreateRange: vi.fn(), onMoveItem: vi.fn(), onResizeItem: vi.fn(), onDayMenu: vi.fn() }}
    />,
  )
  expect(marks()).toEqual([...done, '1 habit scheduled'])
  expect(screen.getByText('Fair').closest('[role=group]')?.getAttribute('aria-label')).toBe('Thu, Mar 5')
  unmount()
  render(<CalendarMonthGrid {...grid} anchor={now} />)
  expect(marks()).toEqual(done)
})
