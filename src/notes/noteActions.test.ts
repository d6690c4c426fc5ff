/*
 * Checks when an open note gives way, running the real actions against a test database. With the
 * list layout a change of view keeps the note selected and only ends focus mode; on the board it
 * is deselected.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { createNote, showLayout, showView } from './noteActions.ts'
import { notesPage, notesStore } from './notesStore.ts'

beforeEach(async () => {
  vi.stubGlobal('window', new EventTarget())
  await openPageDatabase()
  await notesStore.reload()
})

const openId = () => notesPage.getState().selectedId

test('an open note makes way for the board, and on it for the view that is asked for', async () => {
  await createNote({ title: 'Garden' })
  const id = openId()
  expect(id).not.toBeNull()
  notesPage.setState({ focusMode: true })
  showView('trash')
  expect(notesPage.getState()).toMatchObject({ selectedId: id, focusMode: false })

  showLayout('board')
  expect(openId()).toBeNull()
  // Set directly, without openNote, which would change the view too.
  notesPage.setState({ selectedId: id })
  showView('inbox')
  expect(openId()).toBeNull()
  // The layout is kept outside the test, so it is put back.
  showLayout('list')
})
