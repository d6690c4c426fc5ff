import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { Link } from 'react-router-dom'
import { oneLine, truncateText } from '@/dates/dates.ts'
import type { Note } from '@/notes/note.ts'
import { notesService, splitCaptureText } from '@/notes/notesService.ts'
import { describeCapture, parseTaskCapture } from '@/tasks/capture/taskCapture.ts'
import type { NewTask } from '@/tasks/task.ts'
import { lineField } from '@/store/lineField.ts'
import { windowState } from '@/store/windowState.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Plus } from '@/ui/icons/icons.tsx'
import { LinkAway } from '../LinkAway.tsx'
import styles from './CaptureNotesCard.module.css'

type Kind = 'task' | 'note'

const kinds = [
  { value: 'task', label: 'Task' },
  { value: 'note', label: 'Note' },
] as const
const words = {
  task: { name: 'New task', example: 'Call the bank tomorrow 10am', added: 'Task added.' },
  note: {
    name: 'New note',
    example: 'An idea, before it slips away',
    added: 'Saved to your Notes inbox.',
  },
} as const
const addedMs = 2200

const useKind = windowState<Kind>('task')
const useLine = lineField()

/** A line that is nothing but a date is a title. */
function taskOfText(text: string): NewTask {
  const { title, due, estimate, parsed } = parseTaskCapture(text)
  return {
    title,
    category: 'General',
    priority: 0,
    due_at: (parsed.title && due?.toISOString()) || null,
    estimated_minutes: estimate,
  }
}

function hintFor(kind: Kind, text: string): string {
  if (kind === 'task' && text.trim()) return describeCapture(text) ?? 'No date: it goes to your task list.'
  return 'Press Enter to save. Dates like "friday 3pm" are understood.'
}

type CaptureNotesCardProps = {
  readonly notes: readonly Note[]
  /** Only then does an empty list mean that there are none. */
  readonly areNotesRead: boolean
  readonly onAddTask: (task: NewTask) => Promise<unknown>
}

export function CaptureNotesCard({ onAddTask, ...recent }: CaptureNotesCardProps) {
  return (
    <>
      <Capture onAddTask={onAddTask} />
      <RecentNotes {...recent} />
    </>
  )
}

function Capture({ onAddTask }: Pick<CaptureNotesCardProps, 'onAddTask'>) {
  const [kind, setKind] = useKind()
  const [added, setAdded] = useState<string | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const { text, setText, send } = useLine(async (line) => {
    if (kind === 'task') await onAddTask(taskOfText(line))
    else await notesService.create({ ...splitCaptureText(line), inbox: 1 })
    setAdded(words[kind].added)
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setAdded(null), addedMs)
  })
  useEffect(() => () => clearTimeout(timer.current), [])
  // A visit begins with a task, unless half a line of a note still stands there.
  const beginVisit = useEffectEvent(() => void (text.trim() || setKind('task')))
  useLayoutEffect(() => beginVisit(), [])

  return (
    <form
      className={styles.capture}
      onSubmit={(event) => {
        event.preventDefault()
        void send()
      }}
    >
      <Segmented size="sm" label="Capture as" value={kind} options={kinds} onChange={setKind} />
      <TextInput
        aria-label={words[kind].name}
        placeholder={words[kind].example}
        value={text}
        onChange={setText}
      />
      <IconButton type="submit" variant="soft" icon={Plus} label="Add" disabled={!text.trim()} />
      <p className={`caption ${styles.hint}`} role="status" data-added={added !== null || undefined}>
        {added ?? hintFor(kind, text)}
      </p>
    </form>
  )
}

/** One line of a note's text, which itself may be as long as a book. */
const plain = ({ plain_text }: Note, length: number) =>
  truncateText(oneLine(plain_text.slice(0, 4 * length)), length)

const RecentNotes = ({ notes, areNotesRead }: Omit<CaptureNotesCardProps, 'onAddTask'>) => (
  <div className={styles.notes}>
    <header>
      <h3 className="hint">Recent notes</h3>
      <LinkAway to="/notes">All notes</LinkAway>
    </header>
    {notes.length === 0 ? (
      areNotesRead && <p className={styles.none}>Nothing yet. Notes you write show up here.</p>
    ) : (
      <ul>
        {notes.map((note) => (
          <li key={note.id}>
            <Link to={`/notes?note=${note.id}`} className="hint">
              <b className="name truncate">{note.title || plain(note, 40) || 'Untitled'}</b>
              {note.title && note.plain_text && <span className="truncate">{plain(note, 90)}</span>}
            </Link>
          </li>
        ))}
      </ul>
    )}
  </div>
)
