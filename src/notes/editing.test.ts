// @vitest-environment happy-dom
import { renderHook, waitFor } from '@testing-library/react'
import { Editor } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import { expect, onTestFinished, test, vi } from 'vitest'
import { seededRandom } from '@/random/seeded.ts'
import { useRows } from '@/store/useRows.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { useNoteBody } from './detail/useNoteBody.ts'
import { blocksOf, editorExtensions, htmlOf } from './editor/editorSchema.ts'
import type { Note } from './note.ts'
import { createNote, deleteNoteForever, selectNote, trashNote } from './noteActions.ts'
import { readBody } from './noteBodies.ts'
import { notesService } from './notesService.ts'
import { autosave, notesPage, notesStore } from './notesStore.ts'

/** What a user would expect of a note: a title, lines, and links to tasks. */
type Expected = { title: string; lines: readonly string[]; links: number }

const isBlank = ({ title, lines, links }: Expected) => !title && !links && lines.every((line) => !line)
const htmlOfLines = (lines: readonly string[]) => lines.map((line) => `<p>${line}</p>`).join('')

test('whatever is typed, pasted, undone, linked and deleted in whatever order, each note holds its own words', async () => {
  const database = await openPageDatabase()
  vi.spyOn(console, 'warn').mockReturnValue()
  await notesStore.reload()
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)
  const random = seededRandom(11)
  const roll = (sides: number) => Math.floor(random() * sides)
  const expected = new Map<string, Expected>()

  const { result, rerender, unmount } = renderHook(
    ({ id }) =>
      useNoteBody(
        useRows(notesStore, ({ notes }) => notes.find((note) => note.id === id)) ?? ({ id } as Note),
      ),
    { initialProps: { id: '' } },
  )
  onTestFinished(unmount)

  let editor = null as Editor | null
  let undone: (readonly string[])[] = []
  const openId = () => notesPage.getState().selectedId
  const open = async () => {
    editor?.destroy()
    editor = null
    undone = []
    const id = openId()
    rerender({ id: id ?? '' })
    if (!id) return
    await waitFor(() => expect(result.current.text?.id).toBe(id), { interval: 1 })
    editor = new Editor({
      element: document.createElement('div'),
      extensions: editorExtensions,
      content: result.current.text!.read(),
      onUpdate: ({ editor: { state } }) =>
        autosave.edit(id, {
          body: () => ({ content: htmlOf(state.doc) }),
          blocks: () => blocksOf(state.doc),
        }),
    })
  }

  const edit = (note: Expected, lines: readonly string[], change: (editor: Editor) => void) => {
    editor!.view.dispatch(closeHistory(editor!.state.tr))
    change(editor!)
    undone.push(note.lines)
    note.lines = lines
  }
  /** Where a line begins and ends in the text. */
  const rangeOf = (lines: readonly string[], index: number) => {
    const from = lines.slice(0, index).reduce((sum, line) => sum + line.length + 2, 1)
    return { from, to: from + lines[index]!.length }
  }

  const steps: readonly ((id: string, note: Expected, step: number) => unknown)[] = [
    (_, note, step) => {
      const index = roll(note.lines.length)
      edit(note, note.lines.with(index, `${note.lines[index]}t${step}`), (current) =>
        current.commands.insertContentAt(rangeOf(note.lines, index).to, `t${step}`),
      )
    },
    (_, note, step) =>
      edit(note, [...note.lines.with(-1, `${note.lines.at(-1)}p${step}`), `q${step}`], (current) => {
        current.commands.setTextSelection(rangeOf(note.lines, note.lines.length - 1).to)
        current.view.pasteHTML(`<p onclick="x()">p${step}</p><script>x()</script><p>q${step}</p>`)
      }),
    (_, note) => {
      const index = roll(note.lines.length)
      if (note.lines[index])
        edit(note, note.lines.with(index, ''), (current) =>
          current.commands.deleteRange(rangeOf(note.lines, index)),
        )
    },
    (_, note) => {
      editor!.commands.undo()
      note.lines = undone.pop() ?? note.lines
    },
    (id, note, step) => {
      note.title = roll(4) ? `Note ${step}` : ''
      autosave.edit(id, { title: note.title })
    },
    async (id, note, step) => {
      if (roll(4)) return
      await notesService.addLink(id, 'task', `task ${step}`)
      note.links += 1
    },
    () => autosave.flush(),
    async () => {
      const works = database.failWhen((sql) => sql.startsWith('UPDATE notes'))
      await autosave.flush()
      works()
    },
  ]

  /** A note that is left without a word goes again. */
  const leave = async (left: string) => {
    if (!isBlank(expected.get(left)!)) return
    await vi.waitFor(async () => expect(await notesService.getBody(left)).toBeUndefined(), { interval: 1 })
    expected.delete(left)
  }
  const start = async (left: string | null) => {
    await createNote()
    expected.set(openId()!, { title: '', lines: [''], links: 0 })
    await open()
    if (left) await leave(left)
  }
  const move = async (left: string) => {
    const others = [...expected.keys()].filter((id) => id !== left)
    const next = others[roll(others.length)]
    if (!next) return
    selectNote(next)
    await open()
    await leave(left)
  }
  const remove = async (id: string) => {
    await trashNote(id)
    await deleteNoteForever(id)
    expected.delete(id)
    await open()
  }

  for (let step = 0; step < 2000; step += 1) {
    const id = openId()
    const chance = roll(100)
    if (!id || chance < 2) await start(id)
    else if (chance < 10) await move(id)
    else if (chance < 11) await remove(id)
    else await steps[roll(steps.length)]!(id, expected.get(id)!, step)
    // A text that was only saved here never takes the place of the one in the editor.
    expect(result.current.text?.version ?? 0).toBe(0)
    if (editor) expect(htmlOf(editor.state.doc)).toBe(htmlOfLines(expected.get(openId()!)!.lines))
  }

  expect(await autosave.flush()).toBe(true)
  expect(expected.size).toBeGreaterThan(5)
  const rows = await database.query<{ id: string; title: string; content: string; links: number }>(
    `SELECT id, ifnull(title, '') AS title, ifnull(nullif(content, ''), '<p></p>') AS content,
       (SELECT count(*) FROM note_links WHERE note_id = notes.id) AS links FROM notes ORDER BY id`,
  )
  expect(rows).toEqual(
    [...expected]
      .map(([id, { title, lines, links }]) => ({ id, title, content: htmlOfLines(lines), links }))
      .toSorted((a, b) => (a.id < b.id ? -1 : 1)),
  )
})

test('a new note can be written in before it is on the disk, and goes again when it never gets there', async () => {
  const database = await openPageDatabase()
  vi.spyOn(console, 'error').mockReturnValue()
  await notesStore.reload()
  const openNote = () => notesStore.rows().notes.find(({ id }) => id === notesPage.getState().selectedId)

  const created = createNote({ content: '<p>Agenda</p>' })
  const shown = openNote()!
  expect(await readBody(shown)).toMatchObject({ content: '<p>Agenda</p>' })
  await created
  expect(await notesService.getAll()).toEqual([shown])

  database.failWhen((sql) => sql.includes('INTO notes'))
  await createNote()
  expect(notesPage.getState().selectedId).toBeNull()
  expect(notesStore.rows().notes).toEqual([shown])
})
