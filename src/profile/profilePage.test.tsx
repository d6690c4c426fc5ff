// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router-dom'
import { afterEach, expect, test } from 'vitest'
import { HabitsProvider } from '@/habits/habitsStore.tsx'
import { ProfileProvider } from '@/settings/profile.tsx'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { ProfilePage } from './ProfilePage.tsx'

afterEach(cleanup)

test('the open page tells of what another PC has done', async () => {
  const { store } = await openPageDatabase()
  render(
    <ProfileProvider>
      <HabitsProvider>
        <MemoryRouter>
          <ProfilePage />
        </MemoryRouter>
      </HabitsProvider>
    </ProfileProvider>,
  )
  await screen.findByText('It fills in as you use Pellmora.')
  const now = new Date().toISOString()
  store.changes.applyRemote('pomodoro_sessions', [
    { id: 's', type: 'focus', start_at: now, duration_minutes: 60, updated_at: now },
  ])
  expect(await screen.findByText('1 active day in the last 12 months')).toBeTruthy()
  expect(screen.getByText('day active').nextSibling?.textContent).toBe('1')
})
