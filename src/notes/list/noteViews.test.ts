import { expect, test } from 'vitest'
import type { Note } from '../note.ts'
import { isInView, pickResurfacedNote, searchNotes, sortNotes, viewCounts } from './noteViews.ts'
import { noteDateLabel, noteSnippet, shortenUrl, snippetParts } from './snippets.ts'

const note = (id: string, fields: Partial<Note> = {}): Note => ({
  id,
  title: id,
  plain_text: '',
  color: null,
  pinned: 0,
  archived: 0,
  trashed_at: null,
  inbox: 0,
  kind: 'note',
  has_sketch: 0,
  created_at: '2026-01-01T00:00:00.000Z',
  updated_at: '2026-01-01T00:00:00.000Z',
  edited_at: '2026-01-01T00:00:00.000Z',
  ...fields,
})
const ids = (notes: readonly Note[]) => notes.map(({ id }) => id).join(' ')
const gone = { trashed_at: '2026-01-02T00:00:00.000Z' }

const notes = [
  note('plain', { plain_text: 'Bread and MILK' }),
  note('captured', { inbox: 1 }),
  note('drawn', { kind: 'sketch' }),
  note('with drawing', { has_sketch: 1 }),
  note('old', { archived: 1, inbox: 1, plain_text: 'milk' }),
  note('binned', { ...gone, inbox: 1, plain_text: 'milk' }),
]
const labels = new Map([
  ['captured', ['l']],
  ['old', ['l']],
])

test('each note stands in the views that say so, and the counts agree', () => {
  const inView = (view: Parameters<typeof isInView>[1]) =>
    ids(notes.filter((entry) => isInView(entry, view, labels)))
  expect(inView('inbox')).toBe('captured')
  expect(inView('all')).toBe('plain captured drawn with drawing')
  expect(inView('sketches')).toBe('drawn with drawing')
  expect(inView('archive')).toBe('old')
  expect(inView('trash')).toBe('binned')
  expect(inView('label:l')).toBe('captured')
  expect(viewCounts(notes, labels)).toEqual({
    all: 4,
    inbox: 1,
    sketches: 2,
    archive: 1,
    trash: 1,
    'label:l': 1,
  })
})

test('a search finds archived notes and label names, never the Trash', () => {
  const named = [{ id: 'l', name: 'Errands', color: null }]
  expect(ids(searchNotes(notes, ' milk ', named, labels))).toBe('plain old')
  expect(ids(searchNotes(notes, 'errand', named, labels))).toBe('captured old')
})

test('pins lead, then the order; titles ignore case and accents', () => {
  const list = [note('b'), note('Ábc'), note('abd'), note('z', { pinned: 1 })]
  expect(ids(sortNotes(list, 'title'))).toBe('z Ábc abd b')
  expect(ids(sortNotes(list, 'title', { ignorePins: true }))).toBe('Ábc abd b z')
})

test('an old note comes up for a whole day, never a fresh, sorted-out or empty one', () => {
  const now = new Date('2026-12-21T12:00:00Z')
  const fresh = note('fresh', { edited_at: '2026-12-10T12:00:00.000Z' })
  const rest = [fresh, note('', { id: 'empty' }), ...notes.slice(4)]
  expect(pickResurfacedNote(rest, now)).toBeNull()
  const old = ['a', 'b', 'c'].map((id) => note(id))
  // 2,155,916 is the day's number.
  expect(pickResurfacedNote([...rest, ...old], now)?.id).toBe(old[2_155_916 % 3]!.id)
})

test('snippets show the find, addresses only their host, dates what is near', () => {
  expect(noteSnippet(`${'a'.repeat(100)} needle  x`, 'Needle', 50)).toBe(`…${'a'.repeat(39)} needle x`)
  expect(noteSnippet(' one\n two ', 'missing', 5)).toBe('one t')
  expect(['https://www.a.org/', 'https://a.org/x', 'http://a.org?q'].map(shortenUrl)).toEqual([
    'a.org',
    'a.org…',
    'a.org…',
  ])
  expect(snippetParts('see https://a.org/x, ok').map(({ text }) => text)).toEqual(['see ', 'a.org…', ', ok'])
  const now = new Date()
  const daysAgo = (days: number) => new Date(now.getTime() - days * 86_400_000).toISOString()
  expect(noteDateLabel(daysAgo(0), now)).toMatch(/^\d+:\d\d [AP]M$/)
  expect(noteDateLabel(daysAgo(3), now)).toMatch(/^[A-Z][a-z]{2}$/)
  expect(noteDateLabel(daysAgo(14), now)).toMatch(/^[A-Z][a-z]{2} \d+$/)
})
