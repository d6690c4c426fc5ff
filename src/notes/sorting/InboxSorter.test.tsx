// @vitest-environment happy-dom
import { cleanup, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { GoalsProvider } from '@/goals/goalsStore.tsx'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { TasksProvider } from '@/tasks/tasksStore.tsx'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { setToastSink, type ShowToast } from '@/ui/toasts/toastSink.ts'
import { openPageDatabase, type PageDatabase } from '../../../tests/pageDatabase.ts'
import { notesService } from '../notesService.ts'
import { notesStore } from '../notesStore.ts'
import { InboxSorter } from './InboxSorter.tsx'

let database: PageDatabase
const onClose = vi.fn()

const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))
const newLabel = () => screen.getByLabelText<HTMLInputElement>('New label')
const labelsOf = async (note: string) =>
  (
    await database.query<{ name: string }>(
      'SELECT name FROM labels JOIN note_labels ON label_id = id WHERE note_id = ? ORDER BY name',
      [note],
    )
  ).map(({ name }) => name)

beforeEach(async () => {
  database = await openPageDatabase()
  for (const [index, title] of ['Roof', 'Boat', 'Garden'].entries())
    await notesService.create({ title, inbox: 1 }, title, `2024-05-0${index + 1}T08:00:00.000Z`)
  await notesStore.reload()
  render(
    <SettingsProvider>
      <TasksProvider>
        <GoalsProvider>
          <ConfirmProvider>
            <InboxSorter onClose={onClose} limit={null} />
          </ConfirmProvider>
        </GoalsProvider>
      </TasksProvider>
    </SettingsProvider>,
  )
  await screen.findByText('1 of 3')
})
afterEach(cleanup)

test('a label that came from another PC meanwhile stays, and so does what was not touched', async () => {
  await notesService.createLabel('Home')
  await notesService.createLabel('Soon', 'Roof')
  await userEvent.click(await screen.findByRole('button', { name: 'Home' }))
  await userEvent.click(screen.getByRole('button', { name: 'Soon' }))
  await notesService.createLabel('Leaks', 'Roof')
  await screen.findByRole('button', { name: 'Leaks' })
  await press('Keep as note')
  await screen.findByText('2 of 3')
  expect(await labelsOf('Roof')).toEqual(['Home', 'Leaks'])
})

test('what was chosen for a note stays with it in the archive, and is asked about before the dialog closes', async () => {
  await notesService.createLabel('Home')
  await userEvent.click(await screen.findByRole('button', { name: 'Home' }))
  await userEvent.type(newLabel(), 'Leaks')
  await press('Close')
  await userEvent.click(await screen.findByRole('button', { name: 'Keep editing' }))
  await press('Archive')
  await screen.findByText('2 of 3')
  expect(await labelsOf('Roof')).toEqual(['Home', 'Leaks'])
  expect(await database.query('SELECT title FROM notes WHERE archived = 1 AND inbox = 0')).toEqual([
    { title: 'Roof' },
  ])
  expect(onClose).not.toHaveBeenCalled()
  await press('Close')
  expect(onClose).toHaveBeenCalledOnce()
})

test('what was typed for one note stays with it', async () => {
  const repair = database.failWhen((sql) => sql.includes('INTO labels'))
  await userEvent.type(newLabel(), 'Home')
  await press('Keep as note')
  await waitFor(() => expect(newLabel().value.trim()).toBe('Home'))
  screen.getByText('1 of 3')
  await press('Skip')
  await screen.findByText('2 of 3')
  expect(newLabel().value).toBe('')
  repair()
  await userEvent.type(newLabel(), 'Sea{Enter}Oars')
  await press('Keep as note')
  await screen.findByText('3 of 3')
  expect([await labelsOf('Roof'), await labelsOf('Boat'), await labelsOf('Garden')]).toEqual([
    [],
    ['Oars', 'Sea'],
    [],
  ])
})

test('a note that was sorted on another PC meanwhile is passed over', async () => {
  await database.query("UPDATE notes SET trashed_at = '2024-06-01' WHERE title = 'Boat'")
  await notesStore.reload()
  await press('Keep as note')
  await screen.findByText('3 of 3')
  screen.getByText('Garden')
})

test.each(['Keep as note', 'Archive', 'Turn into task'])(
  '"%s" can be taken back, since the next note comes under the same button',
  async (name) => {
    const showToast = vi.fn<ShowToast>(() => 'toast')
    setToastSink(showToast)
    onTestFinished(() => setToastSink(null))
    const stored = async () => [
      await database.query(
        `SELECT title, inbox, archived, label_id, note_links.id FROM notes
         LEFT JOIN note_labels ON note_labels.note_id = notes.id
         LEFT JOIN note_links ON note_links.note_id = notes.id ORDER BY title, label_id`,
      ),
      await database.query('SELECT title FROM tasks'),
    ]
    await notesService.createLabel('Home')
    await notesService.createLabel('Soon', 'Roof')
    await userEvent.click(await screen.findByRole('button', { name: 'Home' }))
    await userEvent.click(screen.getByRole('button', { name: 'Soon' }))
    const before = await stored()
    await press(name)
    await screen.findByText('2 of 3')
    expect(await stored()).not.toEqual(before)
    showToast.mock.lastCall?.[2]?.action?.onClick()
    await waitFor(async () => expect(await stored()).toEqual(before))
  },
)

test('what was skipped or taken back does not count as sorted', async () => {
  const showToast = vi.fn<ShowToast>(() => 'toast')
  setToastSink(showToast)
  onTestFinished(() => setToastSink(null))
  await press('Turn into task')
  await screen.findByText('2 of 3')
  await press('Delete')
  await screen.findByText('3 of 3')
  await press('Skip')
  await screen.findByText('2 sorted')
  const undo = showToast.mock.calls.map(([, , options]) => options?.action?.onClick)
  undo[0]?.()
  await screen.findByText('1 sorted')
  undo[1]?.()
  await screen.findByText('0 sorted')
  screen.getByText(/^3 still in the Inbox/)
})
