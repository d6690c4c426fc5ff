// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter } from 'react-router-dom'
import { expect, test } from 'vitest'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { CaptureNotesCard } from './CaptureNotesCard.tsx'

function visit() {
  cleanup()
  render(<CaptureNotesCard notes={[]} areNotesRead onAddTask={() => Promise.resolve()} />, {
    wrapper: MemoryRouter,
  })
}
const shown = () => [
  screen.getByRole('radio', { checked: true }).textContent,
  screen.getByRole<HTMLInputElement>('textbox').value,
]

test('each visit begins with a task, unless half a note still stands there', async () => {
  const { query } = await openPageDatabase()
  visit()
  await userEvent.click(screen.getByText('Note'))
  await userEvent.type(screen.getByLabelText('New note'), 'Half a thou')
  visit()
  expect(shown()).toEqual(['Note', 'Half a thou'])

  await userEvent.type(screen.getByLabelText('New note'), 'ght{Enter}')
  await expect.poll(shown).toEqual(['Note', ''])
  expect(await query('SELECT title FROM notes')).toEqual([{ title: 'Half a thought' }])
  visit()
  expect(shown()).toEqual(['Task', ''])
})
