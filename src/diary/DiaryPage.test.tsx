// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router-dom'
import { afterEach, expect, test, vi } from 'vitest'
import { ProfileProvider } from '@/settings/profile.tsx'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { DiaryPage } from './DiaryPage.tsx'
import { promptOfDay } from './diaryWords.ts'

afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

test('a diary that stays open overnight asks the new day’s question, and lets that day be written about', async () => {
  await openPageDatabase()
  for (const name of ['requestIdleCallback', 'cancelIdleCallback']) vi.stubGlobal(name, () => 0)
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 11, 23, 50) })
  render(
    <MemoryRouter>
      <ProfileProvider>
        <DiaryPage />
      </ProfileProvider>
    </MemoryRouter>,
  )
  await screen.findByText(`“${promptOfDay('2026-03-11')}”`, {}, { timeout: 20_000 })
  const twelfth = screen.getByText('12').closest('button')!
  expect(twelfth.disabled).toBe(true)

  vi.setSystemTime(new Date(2026, 2, 12, 7, 0))
  fireEvent.focus(window)
  screen.getByText(`“${promptOfDay('2026-03-12')}”`)
  expect(twelfth.disabled).toBe(false)
})
