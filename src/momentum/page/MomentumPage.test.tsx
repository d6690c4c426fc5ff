// @vitest-environment happy-dom
import { render, screen } from '@testing-library/react'
import { addDays } from 'date-fns'
import { MemoryRouter } from 'react-router-dom'
import { expect, test, vi } from 'vitest'
import { rewardService } from '@/rewards/rewardService.ts'
import { RewardsProvider } from '@/rewards/RewardsProvider.tsx'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { TimerProvider } from '@/timer/timerStore.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { MomentumPage } from './MomentumPage.tsx'

test('right after the first work behind a missed day the whole streak is told', async () => {
  const { query } = await openPageDatabase()
  const finishTask = (daysAgo: number) =>
    query('INSERT INTO task_completions (id, title, completed_at) VALUES (?, ?, ?)', [
      `${daysAgo}`,
      'Write',
      addDays(new Date(), -daysAgo).toISOString(),
    ])
  for (let daysAgo = 11; daysAgo > 1; daysAgo -= 1) await finishTask(daysAgo)
  await rewardService.settle()
  await finishTask(0)
  vi.stubGlobal('matchMedia', () => ({
    matches: true,
    addEventListener: () => undefined,
    removeEventListener: () => undefined,
  }))
  render(
    <SettingsProvider>
      <ToastProvider>
        <TimerProvider>
          <RewardsProvider>
            <MemoryRouter>
              <MomentumPage />
            </MemoryRouter>
          </RewardsProvider>
        </TimerProvider>
      </ToastProvider>
    </SettingsProvider>,
  )
  const reveal = await screen.findByRole('dialog', { name: 'Since last time' })
  expect(reveal.textContent).toMatch(/11 days in a row/)
})
