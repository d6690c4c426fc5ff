// @vitest-environment happy-dom
import { render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router-dom'
import { expect, test } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { GoalNotes } from './GoalNotes.tsx'
import { notesService } from './notesService.ts'

/**
 * The default id is the one that the first test links its note to.
 */
const page = (id = 'g') => (
  <MemoryRouter>
    <GoalNotes goal={{ id, title: 'Launch' }} />
  </MemoryRouter>
)
const open = () => render(page())
const saysNone = () => screen.queryByText(/live here/) !== null

test("a goal's notes are called none only once they have been read", async () => {
  const database = await openPageDatabase()
  const { unmount } = open()
  // Checked straight after rendering, before the notes can have been read.
  expect(saysNone()).toBe(false)
  await screen.findByText(/live here/)
  unmount()

  await notesService.createLinked({ title: 'Names', content: '', targetType: 'goal', targetId: 'g' })
  // A note exists now, but reading it is made to fail: the page has to report that and must not
  // claim that there are none.
  database.failWhen((sql) => sql.includes('notes'))
  open()
  await screen.findByText('Notes could not be read.')
  expect(saysNone()).toBe(false)
})

test('a goal that gets another id shows the notes that it then has', async () => {
  await openPageDatabase()
  const { rerender } = open()
  await screen.findByText(/live here/)
  // Linked to an id that the page does not show yet.
  await notesService.createLinked({ title: 'Names', content: '', targetType: 'goal', targetId: 'shared' })
  // The component stays mounted and only its goal changes, so the notes have to be read again for
  // the new id.
  rerender(page('shared'))
  await screen.findByText('Names')
})
