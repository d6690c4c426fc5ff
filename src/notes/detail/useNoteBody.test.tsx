// @vitest-environment happy-dom
import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { useRows } from '@/store/useRows.ts'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import type { Note } from '../note.ts'
import { readBody } from '../noteBodies.ts'
import { notesService } from '../notesService.ts'
import { autosave, notesStore } from '../notesStore.ts'
import { useNoteBody } from './useNoteBody.ts'

const gone = { id: '', updated_at: '' } as Note

async function setUp() {
  const database = await openPageDatabase()
  for (const id of ['a', 'b']) await notesService.create({ title: id, content: `<p>${id}</p>` }, id)
  await notesStore.reload()
  const { result, rerender, unmount } = renderHook(
    ({ id }) => useNoteBody(useRows(notesStore, ({ notes }) => notes.find((note) => note.id === id) ?? gone)),
    { initialProps: { id: 'a' } },
  )
  onTestFinished(unmount)
  const shown = () => [result.current.text?.read(), result.current.text?.version]
  await waitFor(() => expect(shown()).toEqual(['<p>a</p>', 0]))
  const type = (id: string, content: string) => autosave.edit(id, { body: () => ({ content }) })
  const elsewhere = (content: string) =>
    act(() =>
      database.query('UPDATE notes SET content = ?, updated_at = ? WHERE id = ?', [
        content,
        `2099-01-01T00:00:0${content.length % 10}.000Z`,
        'a',
      ]),
    )
  return { database, shown, rerender, type, elsewhere }
}

test('a note opens with what was typed last, also when that is not on disk yet', async () => {
  const { shown, rerender, type } = await setUp()
  type('a', '<p>saved</p>')
  await act(() => autosave.flush())
  // The editor holds this text already: a new one would lose the caret.
  expect(shown()).toEqual(['<p>saved</p>', 0])
  rerender({ id: 'b' })
  await waitFor(() => expect(shown()).toEqual(['<p>b</p>', 0]))
  rerender({ id: 'a' })
  await waitFor(() => expect(shown()).toEqual(['<p>saved</p>', 0]))

  rerender({ id: 'b' })
  await waitFor(() => expect(shown()).toEqual(['<p>b</p>', 0]))
  type('a', '<p>on its way</p>')
  rerender({ id: 'a' })
  await waitFor(() => expect(shown()).toEqual(['<p>on its way</p>', 0]))
  await act(() => autosave.flush())
})

test('a note that is left and opened again is as it was typed last, whatever is still being read', async () => {
  const { database, shown, rerender, type } = await setUp()
  let arrive = (_body: undefined) => {}
  const arrival = new Promise<undefined>((resolve) => (arrive = resolve))
  const getBody = vi.spyOn(notesService, 'getBody').mockReturnValueOnce(arrival)
  type('a', '<p>a, typed on</p>')
  await act(() => autosave.flush())
  rerender({ id: 'b' })
  await waitFor(() => expect(getBody).toHaveBeenCalledWith('b'))
  rerender({ id: 'a' })
  expect(shown()).toEqual(['<p>a, typed on</p>', 0])
  await act(async () => arrive(undefined))
  expect(shown()).toEqual(['<p>a, typed on</p>', 0])

  // The list may be late: its row of the note is then the old one, whose text was read when the pointer reached it.
  getBody.mockRestore()
  await act(() => notesStore.reload())
  await readBody(notesStore.rows().notes.find(({ id }) => id === 'a')!)
  const works = database.failWhen((sql) => sql.includes('ORDER BY updated_at'))
  type('a', '<p>a, and on</p>')
  await act(() => autosave.flush())
  rerender({ id: 'b' })
  await waitFor(() => expect(shown()).toEqual(['<p>b</p>', 0]))
  rerender({ id: 'a' })
  await waitFor(() => expect(shown()).toEqual(['<p>a, and on</p>', 0]))
  works()
})

test('a text that another PC has changed takes the place of the old one, never of newer typing', async () => {
  const { database, shown, type, elsewhere } = await setUp()
  // A new title is saved before this window has heard of the text.
  const works = database.failWhen((sql) => sql.includes('ORDER BY updated_at'))
  await elsewhere('<p>from afar</p>')
  autosave.edit('a', { title: 'New' })
  await act(() => autosave.flush())
  works()
  await act(() => notesStore.reload())
  await waitFor(() => expect(shown()).toEqual(['<p>from afar</p>', 1]))
  type('a', '<p>typing</p>')
  await elsewhere('<p>later</p>')
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(shown()).toEqual(['<p>typing</p>', 1])
  await act(() => autosave.flush())
  expect((await notesService.getBody('a'))?.content).toBe('<p>typing</p>')
})

test('a note that another PC deletes while somebody writes in it comes back with every word', async () => {
  const { database, shown, type } = await setUp()
  const deleted = () => act(() => database.query("DELETE FROM notes WHERE id = 'a'"))
  const stored = () => database.query("SELECT title, content FROM notes WHERE id = 'a'")
  type('a', '<p>last words</p>')
  await deleted()
  await act(() => notesStore.reload())
  expect(shown()).toEqual(['<p>last words</p>', 0])
  await act(() => autosave.flush())
  expect(await stored()).toEqual([{ title: 'a', content: '<p>last words</p>' }])

  // Of a title alone, the text comes back as well.
  await act(() => notesStore.reload())
  autosave.edit('a', { title: 'New' })
  await deleted()
  await act(() => autosave.flush())
  expect(await stored()).toEqual([{ title: 'New', content: '<p>last words</p>' }])

  // With nothing left to save the deletion stands.
  await deleted()
  await act(() => notesStore.reload())
  await act(() => autosave.flush())
  expect(await stored()).toEqual([])
})

test('what is written here is newer than what a PC with a fast clock wrote before', async () => {
  const { database, type, elsewhere } = await setUp()
  await elsewhere('<p>from the future</p>')
  await act(() => notesStore.reload())
  const stamp = async () =>
    (await database.query<{ updated_at: string }>("SELECT updated_at FROM notes WHERE id = 'a'"))[0]!
      .updated_at
  for (const text of ['<p>one</p>', '<p>two</p>']) {
    const before = await stamp()
    type('a', text)
    await act(() => autosave.flush())
    expect((await stamp()) > before).toBe(true)
  }
})
