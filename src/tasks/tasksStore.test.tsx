// @vitest-environment happy-dom
import { act, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { taskService } from './taskService.ts'
import { TasksProvider, useTasks } from './tasksStore.tsx'

function Titles() {
  const { tasks, updateTask } = useTasks()
  return tasks.map((task) => (
    <button key={task.id} onClick={() => void updateTask(task.id, { title: 'Water the roses' })}>
      {task.title}
    </button>
  ))
}

test('screens below the provider see the tasks and their changes', async () => {
  await openPageDatabase()
  await taskService.create({ title: 'Water the plants' })
  render(
    <SettingsProvider>
      <TasksProvider>
        <Titles />
      </TasksProvider>
    </SettingsProvider>,
  )
  const button = await screen.findByText('Water the plants')
  act(() => button.click())
  expect(button.textContent).toBe('Water the roses')
  await expect.poll(async () => (await taskService.getAll())[0]?.title).toBe('Water the roses')
})
