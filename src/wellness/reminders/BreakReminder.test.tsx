// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { useEffect } from 'react'
import { MemoryRouter } from 'react-router-dom'
import { afterEach, expect, test, vi } from 'vitest'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { TimerProvider, useTimer } from '@/timer/timerStore.tsx'
import { BreakReminder } from './BreakReminder.tsx'

let timer: ReturnType<typeof useTimer>
function Timer() {
  const value = useTimer()
  useEffect(() => {
    timer = value
  }, [value])
  return null
}

afterEach(() => {
  cleanup()
  localStorage.clear()
  vi.useRealTimers()
})

test('a reminder that came before a session leaves with its start, and for good', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 15) })
  render(
    <MemoryRouter>
      <SettingsProvider>
        <TimerProvider>
          <Timer />
          <BreakReminder />
        </TimerProvider>
      </SettingsProvider>
    </MemoryRouter>,
  )
  for (let minute = 0; minute < 51; minute += 1)
    act(() => {
      window.dispatchEvent(new Event('mousemove'))
      vi.advanceTimersByTime(60_000)
    })
  const reminder = () => screen.queryByText('Time for a short break')
  expect(reminder()).not.toBeNull()
  act(() => timer.startTimer(25))
  expect(reminder()).toBeNull()
  act(() => timer.stopTimer())
  expect(reminder()).toBeNull()
})
