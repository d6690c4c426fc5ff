// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it } from 'vitest'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { TasksProvider } from '@/tasks/tasksStore.tsx'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { EveningRoutineDialog } from './EveningRoutineDialog.tsx'

afterEach(cleanup)

const nothing = () => undefined

/** Opens the routine until one of its buttons leads away from it. */
function openRoutine() {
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
  expect(lines()).toEqual(['Call the bank', 'Walk', ''])

  fireEvent.submit(screen.getByLabelText('Top 1 for tomorrow'))
  await screen.findByText('Edit')
  press('Edit')
  await user.type(screen.getByLabelText('Top 2 for tomorrow'), ' to the lake')
  press('Breathe')
  openRoutine()
  expect(lines()).toEqual(['Call the bank', 'Walk to the lake', ''])
  press('Cancel')
  press('Edit')
  expect(lines()).toEqual(['Call the bank', 'Walk', ''])
  expect(await database.query('SELECT title FROM tasks ORDER BY title')).toHaveLength(2)
})
