// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it, vi } from 'vitest'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { TasksProvider } from '@/tasks/tasksStore.tsx'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { isDayClosed } from './dayClosing.ts'
import { EveningRoutineDialog } from './EveningRoutineDialog.tsx'

// Stored drafts and closed days would otherwise reach the next test, and so would a faked clock.
afterEach(() => {
  cleanup()
  localStorage.clear()
  vi.useRealTimers()
})

const nothing = () => undefined

/** Opens the routine until one of its buttons leads away from it. */
function openRoutine() {
  // The buttons unmount the whole tree, providers included, so what a later opening shows can't
  // come from React state. The handlers read unmount when clicked, by which time render has
  // returned it.
  const { unmount } = render(
    <SettingsProvider>
      <TasksProvider>
        <EveningRoutineDialog
          isOpen
          onClose={nothing}
          breathed={false}
          onBreathe={() => unmount()}
          onReview={() => unmount()}
        />
      </TasksProvider>
    </SettingsProvider>,
  )
}
const press = (name: string) => fireEvent.click(screen.getByText(name))
/**
 * The values come in page order, one for each of the three lines, and an empty line counts as ''.
 */
const lines = () => screen.getAllByRole<HTMLInputElement>('textbox').map(({ value }) => value)

it('keeps the lines for tomorrow while the user breathes or writes, new ones and changed ones', async () => {
  const database = await openPageDatabase()
  const user = userEvent.setup()
  openRoutine()
  await user.type(screen.getByLabelText('Top 1 for tomorrow'), 'Call the bank')
  press('Breathe')
  openRoutine()
  await user.type(screen.getByLabelText('Top 2 for tomorrow'), 'Walk')
  press('Open in Diary')
  openRoutine()
  // Both lines were typed in separate openings and never saved, so they come from the kept draft.
  expect(lines()).toEqual(['Call the bank', 'Walk', ''])

  fireEvent.submit(screen.getByLabelText('Top 1 for tomorrow'))
  await screen.findByText('Edit')
  press('Edit')
  await user.type(screen.getByLabelText('Top 2 for tomorrow'), ' to the lake')
  press('Breathe')
  openRoutine()
  expect(lines()).toEqual(['Call the bank', 'Walk to the lake', ''])
  // Cancel drops the draft, so the next Edit starts from the saved title 'Walk'.
  press('Cancel')
  press('Edit')
  expect(lines()).toEqual(['Call the bank', 'Walk', ''])
  // Two rows: the empty third line made no task, and the change that was cancelled added none.
  expect(await database.query('SELECT title FROM tasks ORDER BY title')).toHaveLength(2)
})

it('saves the lines for tomorrow before it closes the day, and closes nothing when that fails', async () => {
  const { query, failWhen } = await openPageDatabase()
  // The evening is not over at half past midnight, and "tomorrow" is still the day that begins with the next morning.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 5, 2, 0, 30) })
  const user = userEvent.setup()
  openRoutine()
  await user.type(screen.getByLabelText('Top 1 for tomorrow'), 'Call the bank')
  await user.type(screen.getByLabelText('Top 3 for tomorrow'), 'Walk')
  // Nor is it for who still sits there when the new day begins.
  vi.setSystemTime(new Date(2026, 5, 2, 4, 10))
  // Moving the faked Date renders nothing by itself. The focus event stands for the user coming
  // back to the window.
  act(() => void window.dispatchEvent(new Event('focus')))

  const planned = () => query('SELECT title, focus_date FROM tasks ORDER BY title')
  // Inserts into tasks fail from here until mend is called.
  const mend = failWhen((sql) => sql.includes('INSERT INTO tasks'))
  press('Finish for tonight')
  const finish = screen.getByText('Finish for tonight').closest('button')!
  // The failed save must have ended first, or the checks below would pass merely because nothing
  // had happened yet.
  await vi.waitFor(() => expect(finish.getAttribute('aria-busy')).toBeNull())
  expect([isDayClosed(), lines(), await planned()]).toEqual([false, ['Call the bank', '', 'Walk'], []])

  mend()
  press('Finish for tonight')
  await screen.findByText('Day closed. Tomorrow: Call the bank · Walk')
  // The clock says 2 June, 04:10, yet the evening that closes is 1 June and the tasks are meant
  // for 2 June. Months count from 0 in Date, so 5 is June.
  expect([isDayClosed('2026-06-01'), await planned()]).toEqual([
    true,
    ['Call the bank', 'Walk'].map((title) => ({ title, focus_date: '2026-06-02' })),
  ])
})

it('holds what was written until the next evening begins', async () => {
  await openPageDatabase()
  // Timers stay real, since user events and the waiting queries depend on them; Date alone is
  // faked.
  vi.useFakeTimers({ toFake: ['Date'] })
  const openAt = (day: number, hour: number) => {
    cleanup()
    vi.setSystemTime(new Date(2026, 5, day, hour))
    openRoutine()
    return lines()[0]
  }
  const write = (text: string) => userEvent.type(screen.getByLabelText('Top 1 for tomorrow'), text)
  openAt(1, 22)
  await write('Call the bank')
  // The openings run from left to right. The text is there at 3, 9 and 17 o'clock on 2 June and
  // gone from 18 o'clock on.
  expect([openAt(2, 3), openAt(2, 9), openAt(2, 17), openAt(2, 18), openAt(3, 9)]).toEqual([
    ...Array.from({ length: 3 }, () => 'Call the bank'),
    '',
    '',
  ])
  openAt(2, 17)
  // What is added in the afternoon is meant for the evening to come.
  await write(' again')
  // The afternoon edit moved the draft on to the evening of 2 June, so it is still there at 22
  // o'clock and gone a day later.
  expect([openAt(2, 22), openAt(3, 22)]).toEqual(['Call the bank again', ''])
})

it('leads from line to line with Enter, and takes no letter that is typed while it saves', async () => {
  const { query } = await openPageDatabase()
  const user = userEvent.setup()
  openRoutine()
  // The last Enter is held down for three key presses. The first leads to line three, and the
  // repeats on that empty line must not save, hence no tasks below.
  await user.type(screen.getByLabelText('Top 1 for tomorrow'), 'Buy bread{Enter}Call the bank{Enter>3/}')
  expect([lines(), await query('SELECT id FROM tasks')]).toEqual([['Buy bread', 'Call the bank', ''], []])
  fireEvent.submit(screen.getByLabelText('Top 3 for tomorrow'))
  // The W arrives while the save is under way. It must survive and keep the form open, so that
  // 'alk' completes it to 'Walk'.
  fireEvent.change(screen.getByLabelText('Top 3 for tomorrow'), { target: { value: 'W' } })
  await screen.findByText('Update the list')
  await user.type(screen.getByLabelText('Top 3 for tomorrow'), 'alk{Enter}')
  await screen.findByText('Edit')
  // The first two titles were saved twice and still have one row each.
  expect(await query('SELECT title FROM tasks ORDER BY title')).toEqual(
    ['Buy bread', 'Call the bank', 'Walk'].map((title) => ({ title })),
  )
})
