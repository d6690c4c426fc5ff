// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, within } from '@testing-library/react'
import { subDays } from 'date-fns'
import { MemoryRouter, Route, Routes } from 'react-router-dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { GoalsProvider } from '@/goals/goalsStore.tsx'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { CelebrationProvider } from '@/ui/celebrations/celebrations.tsx'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { HabitDetailsPage } from './HabitDetailsPage.tsx'
import { habitService } from './habitService.ts'
import { HabitsPage } from './HabitsPage.tsx'
import { HabitsProvider } from './habitsStore.tsx'
import { introSeen } from './page/habitsValues.ts'

beforeEach(() => void introSeen.set(true))
afterEach(cleanup)

const openAt = (address: string) =>
  render(
    <SettingsProvider>
      <ToastProvider>
        <GoalsProvider>
          <ConfirmProvider>
            <CelebrationProvider>
              <HabitsProvider>
                <MemoryRouter initialEntries={[address]}>
                  <Routes>
                    <Route path="/habits" element={<HabitsPage />} />
                    <Route path="/habits/:id" element={<HabitDetailsPage />} />
                  </Routes>
                </MemoryRouter>
              </HabitsProvider>
            </CelebrationProvider>
          </ConfirmProvider>
        </GoalsProvider>
      </ToastProvider>
    </SettingsProvider>,
  )

test('the only habit can be archived and found again', async () => {
  await openPageDatabase()
  const id = await habitService.create({ title: 'Read' })
  openAt(`/habits/${id}`)
  fireEvent.click(await screen.findByRole('button', { name: 'Habit actions' }))
  fireEvent.click(await screen.findByRole('menuitem', { name: 'Archive' }))
  await screen.findByText('Archived')
  fireEvent.click(screen.getByRole('button', { name: 'Habits' }))
  await screen.findByText('Start with one tiny habit')
  fireEvent.click(screen.getByRole('button', { name: /Archived/ }))
  fireEvent.click(screen.getByRole('button', { name: 'Restore' }))
  await screen.findByRole('button', { name: 'Check in Read' })
})

test.each([
  ['that ends the day', 0, "All habits done today. That's a full day."],
  ['that brings a card', 6, '+1 vote for someone who walks'],
])('Ctrl+Z takes back the check-in %s, and none before it', async (_, streak, words) => {
  const { query } = await openPageDatabase()
  const [read, walk] = [
    await habitService.create({ title: 'Read' }),
    await habitService.create({ title: 'Walk', identity: 'Walks' }),
  ]
  for (let ago = 1; ago <= streak; ago += 1) await habitService.setLog(walk, subDays(new Date(), ago), 'done')
  openAt('/habits')
  const checkedIn = async () =>
    (await query<{ habit_id: string }>('SELECT habit_id FROM habit_logs WHERE day = ?', [dayKey()])).map(
      ({ habit_id: id }) => id,
    )
  for (const title of ['Read', 'Walk'])
    fireEvent.click(await screen.findByRole('button', { name: `Check in ${title}` }))
  await screen.findByText(words, { selector: '[data-toasts] *' })
  expect(await checkedIn()).toHaveLength(2)
  if (streak > 0) fireEvent.click(await screen.findByRole('button', { name: 'Keep going' }))
  for (let count = 0; count < 2; count += 1) fireEvent.keyDown(document.body, { key: 'z', ctrlKey: true })
  await vi.waitFor(async () => expect(await checkedIn()).toEqual([read]))
  expect(screen.queryByText('Undo', { selector: '[data-toasts] *' })).toBeNull()
})

test('the head of the page and its empty state lead to how habits work', async () => {
  await openPageDatabase()
  openAt('/habits')
  await screen.findByText('Start with one tiny habit')
  for (const index of [0, 1]) {
    fireEvent.click(screen.getAllByRole('button', { name: 'How habits work' })[index]!)
    fireEvent.click(within(screen.getByRole('dialog', { name: 'How habits work' })).getByText('Close'))
  }
})

test('habits that could not be read are not taken for none', async () => {
  const database = await openPageDatabase()
  await habitService.create({ title: 'Read' })
  const repair = database.failWhen((sql) => sql.includes('FROM habits'))
  openAt('/habits')
  await screen.findByText('Your habits could not be read.')
  expect(screen.queryByText('Start with one tiny habit')).toBeNull()
  repair()
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByRole('button', { name: 'Check in Read' })
})

test('who deletes a habit is told what goes with it', async () => {
  await openPageDatabase()
  const id = await habitService.create({ title: 'Read' })
  await habitService.setLog(id, new Date(), 'done')
  openAt(`/habits/${id}`)
  fireEvent.click(await screen.findByRole('button', { name: 'Habit actions' }))
  fireEvent.click(await screen.findByRole('menuitem', { name: 'Delete' }))
  const question = within(await screen.findByRole('dialog'))
  question.getByText(/1 day of history, with the coins .* show-up streak/)
  fireEvent.click(question.getByRole('button', { name: 'Archive instead' }))
  await vi.waitFor(async () => expect((await habitService.getAll())[0]!.status).toBe('archived'))
})

test.each<[code: string, choice: string | null, left: number]>([
  ['offline', 'Keep it for now', 1],
  ['offline', 'Delete anyway', 0],
  // They had left it already.
  ['not_found', null, 0],
])('a shared habit that friends would keep (%s) goes only with "%s"', async (code, choice, left) => {
  const { query } = await openPageDatabase()
  const leave = vi.fn(async () => ({ ok: false, error: { code, message: 'No' } }))
  Object.assign(window.AppBridge!, { social: { leave } })
  const id = await habitService.create({ title: 'Read' })
  await query("UPDATE habits SET shared_habit_id = 'with-bo'")
  openAt(`/habits/${id}`)
  fireEvent.click(await screen.findByRole('button', { name: 'Habit actions' }))
  fireEvent.click(await screen.findByRole('menuitem', { name: 'Delete' }))
  fireEvent.click(await screen.findByRole('button', { name: 'Delete habit' }))
  if (choice) fireEvent.click(await screen.findByRole('button', { name: choice }))
  await vi.waitFor(async () => {
    expect(screen.queryByRole('dialog')).toBeNull()
    expect(await habitService.getAll()).toHaveLength(left)
  })
  expect(leave).toHaveBeenCalledExactlyOnceWith({ itemId: 'with-bo', keepCopy: false })
})
