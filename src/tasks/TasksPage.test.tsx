// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router-dom'
import { expect, test } from 'vitest'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { TasksPage } from './TasksPage.tsx'
import { taskService } from './taskService.ts'
import { TasksProvider } from './tasksStore.tsx'

test('tasks that could not be read are not taken for none', async () => {
  const database = await openPageDatabase()
  await taskService.create({ title: 'Water the plants', category: 'Home' })
  const repair = database.failWhen((sql) => sql.includes('FROM tasks'))
  render(
    <SettingsProvider>
      <TasksProvider>
        <ConfirmProvider>
          <MemoryRouter>
            <TasksPage />
          </MemoryRouter>
        </ConfirmProvider>
      </TasksProvider>
    </SettingsProvider>,
  )
  expect(screen.queryByText('Create your first task')).toBeNull()
  await screen.findByText('Your tasks could not be read.')
  expect(screen.queryByText('Create your first task')).toBeNull()
  repair()
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByText('Home')
})
