// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { testTask } from '@/tasks/testTask.ts'
import { CalendarSidebar, type CalendarSidebarProps } from './CalendarSidebar.tsx'

afterEach(cleanup)

function show(props: Partial<CalendarSidebarProps>) {
  const ignore = () => undefined
  render(
    <CalendarSidebar
      lateTasks={[]}
      openTasks={[]}
      openSteps={[]}
      hidesSome={false}
      nextUp={[]}
      nearestGoal={null}
      showPlanPrompt={false}
      onPlanWeek={ignore}
      onDismissPrompt={ignore}
      onFindTime={ignore}
      onItemClick={ignore}
      {...props}
    />,
  )
}

test('a long list counts all of its tasks and shows the first', () => {
  show({ lateTasks: Array.from({ length: 14 }, () => testTask({ due_at: '2026-03-01T12:00:00.000Z' })) })
  expect(screen.getByRole('button', { name: 'Needs a new date · 14' })).toBeTruthy()
  expect(screen.getAllByText(/^Was due/)).toHaveLength(10)
  expect(screen.getByText('and 4 more')).toBeTruthy()
})

test('everything has a time only when no layer hides something that has none', () => {
  show({})
  expect(screen.queryByText('Everything open has a time. Nice.')).toBeTruthy()
  cleanup()
  show({ hidesSome: true })
  expect(screen.queryByText('Everything open has a time. Nice.')).toBeNull()
})
