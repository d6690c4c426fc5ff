// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { TasksProvider, useTasks } from '@/tasks/tasksStore.tsx'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { newPhase, newStep } from '../newRows.ts'
import { MilestoneForm } from './MilestoneForm.tsx'
import { MilestonePanel, type MilestoneActions } from './MilestonePanel.tsx'

// Unmounts what the last test rendered, so that queries on the screen do not find two panels.
afterEach(cleanup)

/**
 * Makes the state of the task store visible to the test: the button appears once a read has
 * failed, and clicking it reads the tasks again.
 */
function Reading() {
  const { error, refreshTasks } = useTasks()
  return error ? <button onClick={() => void refreshTasks()}>Tasks have failed</button> : null
}

/**
 * Each call makes a row with a new id, so two calls with the same goal give two different
 * milestones of that goal.
 */
const milestone = (goal_id: string) => newPhase({ goal_id, title: 'Party' }, null)

test('a step being typed goes to the milestone that is chosen meanwhile, and never to another goal', async () => {
  await openPageDatabase()
  // Resolving to true tells the field that the step was saved, which lets it empty itself at the
  // end.
  const onAdd = vi.fn(async () => true)
  const panel = (shown: ReturnType<typeof milestone>) => (
    <SettingsProvider>
      <TasksProvider>
        <MilestonePanel
          milestone={shown}
          index={0}
          count={2}
          steps={[]}
          people={[]}
          shared={false}
          tasksById={new Map()}
          actions={{ onAdd } as unknown as MilestoneActions}
        />
      </TasksProvider>
    </SettingsProvider>
  )
  // A function, so that each check reads the input that is on the page after the latest rerender.
  const field = () => screen.getByLabelText<HTMLInputElement>('New step')
  const { rerender } = render(panel(milestone('wedding')))
  await userEvent.type(field(), 'Book the venue')
  rerender(panel(milestone('marathon')))
  // The draft belongs to the wedding goal, so the field of the marathon goal starts empty.
  expect(field().value).toBe('')
  // A second milestone of the first goal. The draft typed under the former one shows up here
  // again, and Enter must add it to this one.
  const chosen = milestone('wedding')
  rerender(panel(chosen))
  await userEvent.type(field(), '{Enter}')
  expect(onAdd).toHaveBeenCalledWith(chosen, 'Book the venue')
  expect(field().value).toBe('')
})

test('a step that was sent to Tasks is not offered again while these cannot be read', async () => {
  const database = await openPageDatabase()
  // Statements that read from the tasks table fail until `repair` is called, so the store starts
  // out with an error.
  const repair = database.failWhen((sql) => sql.includes('FROM tasks'))
  const party = milestone('wedding')
  // The step names a task that the empty `tasksById` does not hold. That looks the same whether
  // the task is gone or could not be read, and just the store's error tells the two apart.
  const step = { ...newStep({ goal_id: 'wedding', phase_id: party.id, title: 'Book' }, null), task_id: 't' }
  render(
    <SettingsProvider>
      <TasksProvider>
        <Reading />
        <MilestonePanel
          milestone={party}
          index={0}
          count={1}
          steps={[step]}
          people={[]}
          shared={false}
          tasksById={new Map()}
          actions={{} as MilestoneActions}
        />
      </TasksProvider>
    </SettingsProvider>,
  )
  // The error has to be there first: before the read has ended, a missing button would prove
  // nothing.
  await screen.findByText('Tasks have failed')
  expect(screen.queryByTitle(/^Send to Tasks/)).toBeNull()
  repair()
  await userEvent.click(screen.getByText('Tasks have failed'))
  // Now the tasks have been read and 't' is not among them, so the step may be sent again.
  await screen.findByTitle(/^Send to Tasks/)
})

test('the dates of a step and of a milestone can be taken off again', async () => {
  await openPageDatabase()
  const due = '2026-03-06T12:00:00.000Z'
  const party = { ...milestone('wedding'), deadline: due }
  const onUpdate = vi.fn(async () => true)
  const onSave = vi.fn(async () => true)
  render(
    <SettingsProvider>
      <TasksProvider>
        <MilestonePanel
          milestone={party}
          index={0}
          count={1}
          steps={[
            { ...newStep({ goal_id: 'wedding', phase_id: party.id, title: 'Book' }, null), due_at: due },
          ]}
          people={[]}
          shared={false}
          tasksById={new Map()}
          actions={{ onUpdate } as unknown as MilestoneActions}
        />
        <MilestoneForm isOpen milestone={party} onClose={vi.fn()} onSave={onSave} />
      </TasksProvider>
    </SettingsProvider>,
  )
  // The step in the panel and the form each have such a button. The panel lies behind an open
  // dialog, which can take it out of the accessibility tree, hence `hidden: true`.
  for (const date of await screen.findAllByRole('button', { name: /^Due date/, hidden: true })) {
    await userEvent.click(date)
    await userEvent.click(await screen.findByRole('button', { name: 'No date' }))
    await userEvent.click(screen.getByRole('button', { name: 'Done' }))
  }
  // Save concerns the form alone. The step's date goes out through `onUpdate` from its own picker.
  await userEvent.click(screen.getByRole('button', { name: 'Save' }))
  expect(onUpdate).toHaveBeenCalledWith(expect.any(String), { due_at: null })
  expect(onSave).toHaveBeenCalledWith(expect.objectContaining({ deadline: null }))
})

test('the question about a finished milestone moves no step from under the hand', async () => {
  await openPageDatabase()
  const party = milestone('wedding')
  // `step` and `rerender` are declared further down. That works because `panel` is first called
  // after `step` is set, and `onToggle` runs on a click, when `rerender` exists too.
  const panel = (done: 0 | 1) => (
    <SettingsProvider>
      <TasksProvider>
        <MilestonePanel
          milestone={party}
          index={0}
          count={1}
          steps={[{ ...step, done }]}
          people={[]}
          shared={false}
          tasksById={new Map()}
          actions={{ onToggle: () => rerender(panel(1)) } as unknown as MilestoneActions}
        />
      </TasksProvider>
    </SettingsProvider>
  )
  const step = newStep({ goal_id: 'wedding', phase_id: party.id, title: 'Book' }, null)
  const { rerender } = render(panel(0))
  await userEvent.click(screen.getByRole('button', { name: 'Mark "Book" done' }))
  const ticked = await screen.findByRole('button', { name: 'Mark "Book" not done' })
  const question = await screen.findByText(/^All steps done/)
  // The position is that of the argument as seen from the ticked button: FOLLOWING alone means
  // that the question comes later in the document, so its appearance leaves the step where it was.
  expect(ticked.compareDocumentPosition(question)).toBe(Node.DOCUMENT_POSITION_FOLLOWING)
})
