import { htmlToPlainText } from '../../src/notes/noteText.ts'
import type { SampleRow, SampleRows } from './fillStore.ts'

const kitchen = `<h2>Before the workshop</h2><p>The old press needs <strong>two hours</strong> to warm up. Read <a rel="noopener noreferrer" href="note://note-shoes">Shoes that Jonas recommends</a> on the way.</p><ul><li><p>Paper, 120 g, cream</p></li><li><p>Two lamps with a <mark>warm light</mark></p></li></ul><h3>This week</h3><ul data-type="taskList"><li data-type="taskItem" data-checked="true"><p>Call the paper shop</p></li><li data-type="taskItem" data-checked="false"><p>Choose the red</p></li></ul><blockquote><p>A poster is a shout that stays polite.</p></blockquote>`

type At = (days: number, time: string) => string

const lines: readonly SampleRow[] = [
  { id: 'note-workshop', title: 'Workshop with the old press', content: kitchen, color: 'coral', pinned: 1 },
  { id: 'note-shoes', title: 'Shoes that Jonas recommends', content: '<p>Half a size up.</p>' },
  {
    id: 'note-books',
    title: 'Books for the winter',
    content: '<p>Two novels, one atlas and the essay from https://example.org/reading/winter</p>',
    color: 'blue',
  },
  {
    id: 'note-untitled',
    title: '',
    content: '<p>The tall windows at the harbour, at five in the evening.</p>',
  },
  { id: 'note-door', title: 'Ask about the studio key', content: '', inbox: 1 },
  { id: 'note-gift', title: 'Gift idea: a good pencil', content: '', inbox: 1 },
  { id: 'note-archived', title: 'Invoice numbers', content: '<p>2025-01 to 2025-19</p>', archived: 1 },
]

/** A desk with a few notes on it, and one in the bin. */
export function sampleNotes(at: At): SampleRows {
  const notes = [
    ...lines.map((note, index) => ({ ...note, day: -index * 3 })),
    { id: 'note-trashed', title: 'Shopping', content: '<p>Milk</p>', day: -4, trashed_at: at(-2, '18:00') },
  ].map(({ day, ...note }: SampleRow & { readonly day: number }) => ({
    plain_text: htmlToPlainText(String(note.content)),
    created_at: at(day - 1, '09:00'),
    updated_at: at(day, '09:20'),
    ...note,
  }))
  return {
    notes,
    labels: [
      { id: 'label-studio', name: 'Studio' },
      { id: 'label-home', name: 'Home' },
    ],
    note_labels: [
      { note_id: 'note-workshop', label_id: 'label-studio' },
      { note_id: 'note-books', label_id: 'label-home' },
    ],
    note_links: [
      { note_id: 'note-shoes', target_type: 'goal', target_id: 'goal-run', created_at: at(-9, '20:00') },
    ],
  }
}
