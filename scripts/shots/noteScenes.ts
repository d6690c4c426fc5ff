import { click, clickFirst, clickText, inOrder, press, seen, type, type Scene, type Step } from './scene.ts'

/** The view and the layout are remembered, which the next scene must not see. */
const shows = (view: string, layout = 'list') => ({
  notes_view: JSON.stringify(view),
  notes_layout: JSON.stringify(layout),
})
const notes = { data: 'week', route: 'notes', storage: shows('all') } as const

const open = inOrder(clickText('Workshop with the old press', 'section'), seen('.ProseMirror'))
const inText = (...steps: readonly Step[]) =>
  inOrder(open, clickText('polite', '.ProseMirror'), press('End', 'Enter', 'Enter'), ...steps)

export const noteScenes: readonly Scene[] = [
  { ...notes, name: 'notes' },
  { ...notes, name: 'notes-empty', data: 'empty' },
  { ...notes, name: 'notes-many', data: 'heavy' },
  { ...notes, name: 'notes-board', storage: shows('all', 'board') },
  { ...notes, name: 'notes-inbox', storage: shows('inbox') },
  { ...notes, name: 'notes-trash', storage: shows('trash') },
  { ...notes, name: 'notes-inbox-empty', data: 'empty', storage: shows('inbox') },
  { ...notes, name: 'notes-trash-empty', data: 'empty', storage: shows('trash') },
  { ...notes, name: 'notes-archive-empty', data: 'empty', storage: shows('archive') },
  {
    ...notes,
    name: 'notes-not-found',
    steps: inOrder(clickFirst('[aria-label="Search all notes and labels"]'), type('zebra')),
  },
  { ...notes, name: 'notes-new', steps: click('New') },
  { ...notes, name: 'notes-sort', steps: click('Sort') },
  { ...notes, name: 'note', steps: open },
  { ...notes, name: 'note-small', size: [1000, 700], steps: open },
  { ...notes, name: 'note-focus', steps: inOrder(open, click('Focus mode')) },
  { ...notes, name: 'note-blocks', steps: inText(type('/')) },
  { ...notes, name: 'note-link', steps: inText(type('[[')) },
  { ...notes, name: 'note-sketch', steps: inOrder(open, click('Sketch: draw with the cursor or a pen')) },
  { ...notes, name: 'note-labels', steps: inOrder(open, click('Labels')) },
  { ...notes, name: 'note-color', steps: inOrder(open, click('Color')) },
  { ...notes, name: 'note-address', steps: inOrder(open, click('Link (Ctrl+click opens it)')) },
  {
    ...notes,
    name: 'note-new-task',
    steps: inOrder(open, click('Tasks linked to this note'), click('Create a task from this note')),
  },
  { ...notes, name: 'note-tasks', steps: inOrder(open, click('Tasks linked to this note')) },
  { ...notes, name: 'note-link-dialog', steps: inOrder(open, click('Link to a goal or task')) },
]
