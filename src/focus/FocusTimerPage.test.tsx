// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useEffect } from 'react'
import { MemoryRouter } from 'react-router-dom'
import { afterEach, expect, test, vi } from 'vitest'
import { runQuery } from '@/platform/index.ts'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { taskService } from '@/tasks/taskService.ts'
import { TasksProvider, useTasks } from '@/tasks/tasksStore.tsx'
import { TimerProvider, useTimer } from '@/timer/timerStore.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { FocusTimerPage } from './FocusTimerPage.tsx'
import { useOpenTask } from './useOpenTask.ts'

let timer: ReturnType<typeof useTimer>
let tasks: ReturnType<typeof useTasks>
function Witness() {
  const [shownTimer, shownTasks] = [useTimer(), useTasks()]
  useOpenTask()
  useEffect(() => {
    timer = shownTimer
    tasks = shownTasks
  })
  return null
}

async function openTimer(...titles: readonly string[]) {
  await openPageDatabase()
  for (const title of titles) await taskService.create({ title, estimated_minutes: 90 })
  render(
    <MemoryRouter>
      <SettingsProvider>
        <TimerProvider>
          <ToastProvider>
            <TasksProvider>
              <Witness />
              <FocusTimerPage />
            </TasksProvider>
          </ToastProvider>
        </TimerProvider>
      </SettingsProvider>
    </MemoryRouter>,
  )
  await expect.poll(() => tasks.tasks.length).toBe(titles.length)
}
const pick = (tab: string) => fireEvent.click(screen.getByRole('tab', { name: tab }))
const choose = (title: string) => {
  fireEvent.click(screen.getByText(/Choose a task|Change task/))
  fireEvent.click(screen.getByText(title, { selector: '[role="dialog"] *' }))
}

afterEach(() => {
  cleanup()
  vi.useRealTimers()
  localStorage.clear()
})

test('each kind of session has the length that the settings give it, a task its own only for focus', async () => {
  const timerLengths = { focus: 50, shortBreak: 10, longBreak: 30 }
  localStorage.setItem('app-settings', JSON.stringify({ isMusicEnabled: false, timer: timerLengths }))
  await openTimer('Write the draft')
  const lengths = ['Short break', 'Long break', 'Focus'].map((tab) => (pick(tab), timer.duration))
  expect(lengths).toEqual([10, 30, 50])
  pick('Short break')
  choose('Write the draft')
  expect(timer.duration).toBe(10)
  pick('Focus')
  expect(timer.duration).toBe(90)
})

test('the end of a session asks about its own task, as long as that is open', async () => {
  localStorage.setItem('app-settings', '{"isMusicEnabled":false}')
  await openTimer('Write the draft', 'Call Ines')
  vi.useFakeTimers({ toFake: ['Date'] })
  choose('Write the draft')
  act(() => timer.startTimer(25))
  vi.setSystemTime(Date.now() + 10 * 60_000)
  act(() => timer.stopTimer({ summary: true }))
  const question = () => screen.queryByText(/Did you finish/)?.textContent
  expect(question()).toBe('Did you finish Write the draft?')
  act(() =>
    timer.setLinkedTask({
      id: tasks.tasks.find(({ title }) => title === 'Call Ines')!.id,
      title: 'Call Ines',
    }),
  )
  expect(question()).toBe('Did you finish Write the draft?')
  await act(() => tasks.updateTaskStatus(timer.lastSession!.taskId!, 'completed'))
  expect(question()).toBeUndefined()
})

test.each<readonly [string, (id: string) => Promise<unknown>, (id: string) => Promise<unknown>]>([
  [
    'ticked off',
    (id) => tasks.updateTaskStatus(id, 'completed'),
    (id) => tasks.updateTaskStatus(id, 'pending'),
  ],
  [
    'finished on another PC',
    (id) => runQuery("UPDATE tasks SET status = 'completed' WHERE id = ?", [id]),
    (id) => runQuery("UPDATE tasks SET status = 'pending' WHERE id = ?", [id]),
  ],
  [
    'tidied away',
    (id) => runQuery('DELETE FROM tasks WHERE id = ?', [id]),
    (id) =>
      runQuery("INSERT INTO tasks (id, title, status, created_at) VALUES (?, 'Draft', 'pending', '2026')", [
        id,
      ]),
  ],
])('a resting timer lets go of a task that is %s, and a session keeps its own to the end', async (...row) => {
  const [, finish, undo] = row
  localStorage.setItem('app-settings', '{"isMusicEnabled":false}')
  await openTimer('Write the draft')
  choose('Write the draft')
  const { id } = timer.linkedTask!
  await act(() => finish(id))
  await expect.poll(() => timer.linkedTask).toBeNull()
  await act(() => undo(id))
  await expect.poll(() => timer.linkedTask?.id).toBe(id)

  act(() => timer.startTimer(25))
  await act(() => finish(id))
  await expect.poll(() => tasks.tasks.some(({ status }) => status === 'pending')).toBe(false)
  expect(timer.linkedTask?.id).toBe(id)
  act(() => timer.stopTimer())
  expect(timer.linkedTask).toBeNull()
})

test('a stray thought that is half typed when the session ends keeps its field until it is parked', async () => {
  localStorage.setItem('app-settings', '{"isMusicEnabled":false}')
  await openTimer()
  vi.useFakeTimers({ toFake: ['Date'] })
  const user = userEvent.setup()
  act(() => timer.startTimer(25))
  await user.type(screen.getByLabelText('Park a thought'), 'Ask Ines')
  vi.setSystemTime(Date.now() + 10 * 60_000)
  act(() => timer.stopTimer({ summary: true }))
  await user.keyboard(' about Monday')
  fireEvent.submit(document.activeElement!)
  expect([timer.mode, timer.parked.map(({ text }) => text)]).toEqual(['completed', ['Ask Ines about Monday']])
  act(() => (document.activeElement as HTMLElement).blur())
  expect(screen.queryByLabelText('Park a thought')).toBeNull()
})

test('a stray thought that became a task comes back to its place, and the task goes', async () => {
  localStorage.setItem('app-settings', '{"isMusicEnabled":false}')
  await openTimer()
  act(() => ['Ask Ines', 'Buy string'].forEach(timer.addParked))
  fireEvent.click((await screen.findAllByRole('button', { name: 'Turn into a task' }))[0]!)
  await expect.poll(() => tasks.tasks.map(({ title }) => title)).toEqual(['Ask Ines'])
  fireEvent.click(await screen.findByRole('button', { name: 'Undo' }))
  await expect.poll(() => tasks.tasks).toEqual([])
  await expect.poll(() => timer.parked.map(({ text }) => text)).toEqual(['Ask Ines', 'Buy string'])
})
