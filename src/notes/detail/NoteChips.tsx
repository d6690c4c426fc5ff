/*
 * Shows a note's inbox state, labels and links as a row of chips. Each link stores just a type and
 * an id, so its title is looked up among goals, tasks or linked events, with a fallback text when
 * the target is not found. Pressing a chip may lead to the target or mark the note as sorted, and
 * removing one changes the label or link, not the thing it points to.
 */
import { useNavigate } from 'react-router-dom'
import { useGoals } from '@/goals/goalsStore.tsx'
import { createRowStore } from '@/store/rowStore.ts'
import { useRows } from '@/store/useRows.ts'
import { isTaskDone } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import type { IconSlot } from '@/ui/icons/iconSlot.tsx'
import { CalendarDays, Check, CheckSquare, Inbox, Tag, Target } from '@/ui/icons/icons.tsx'
import type { Note, NoteLink } from '../note.ts'
import { changeNote, setLabel, unlinkNote } from '../noteActions.ts'
import type { LinkedEvent } from '../linksService.ts'
import { notesService } from '../notesService.ts'
import { notesStore } from '../notesStore.ts'
import { labelsOfNote, useNoteRows } from '../useNoteRows.ts'
import styles from './NoteDetail.module.css'

/**
 * Without a `route` the chip gets no click handler.
 */
type LinkChip = {
  readonly label: string
  readonly icon: IconSlot
  readonly route?: string
  readonly done?: boolean
}

/**
 * Narrows the links of all notes to those of one. The popover for linked tasks uses it too, so
 * both views follow the same rows.
 */
export const useNoteLinks = (id: string): readonly NoteLink[] =>
  useRows(notesStore, (rows) => rows.links.filter((link) => link.note_id === id))

/**
 * The read takes no note id, so one store at module level serves whichever note is shown.
 */
const eventStore = createRowStore({
  tables: ['events', 'note_links'],
  read: async () => ({ events: await notesService.linkedEvents() }),
  empty: { events: [] as readonly LinkedEvent[] },
})

/** Where the note stands: in the inbox, under labels, beside tasks, goals and events. */
export function NoteChips({ note }: { readonly note: Note }) {
  const navigate = useNavigate()
  const { labels, labelsOf } = useNoteRows()
  const links = useNoteLinks(note.id)
  const tasks = useTasks(({ tasks }) => tasks)
  const goals = useGoals(({ goals }) => goals)
  const events = useRows(eventStore, (rows) => rows.events)
  const own = labelsOfNote(labels, labelsOf.get(note.id))
  // This return has to stay below the hooks, because React needs the same hooks to be called on
  // each render.
  if (!note.inbox && own.length === 0 && links.length === 0) return null

  // Turns a link into what its chip shows, or null for a target type it does not know; such a link
  // is left out of the row.
  const chipOf = ({ target_type, target_id }: NoteLink): LinkChip | null => {
    const isTarget = ({ id }: { readonly id: string }) => id === target_id
    switch (target_type) {
      // A goal that is not found has no page to lead to, so its chip has no route but can still be
      // removed.
      case 'goal': {
        const goal = goals.find(isTarget)
        return goal
          ? { label: goal.title, icon: Target, route: `/goals/${goal.id}` }
          : { label: 'Goal (deleted)', icon: Target }
      }
      // The route leads to the task list and not to one task, so it holds even when the task is
      // not found.
      case 'task': {
        const task = tasks.find(isTarget)
        const done = isTaskDone(task)
        return {
          label: task?.title ?? 'Task (done or removed)',
          icon: done ? Check : CheckSquare,
          route: '/tasks',
          done,
        }
      }
      // The event store begins empty, so a chip may read "Event" until the titles have been read.
      case 'event':
        return { label: events.find(isTarget)?.title ?? 'Event', icon: CalendarDays, route: '/calendar' }
      default:
        return null
    }
  }

  return (
    <ChipRow label="Labels and links" className={styles.chips}>
      {note.inbox ? (
        <Chip icon={Inbox} title="Mark as sorted" onClick={() => void changeNote(note.id, { inbox: 0 })}>
          In Inbox · Mark sorted
        </Chip>
      ) : null}
      {own.map(({ id, name }) => (
        <Chip
          key={id}
          icon={Tag}
          removeLabel={`Remove ${name}`}
          onRemove={() => void setLabel(note.id, id, false)}
        >
          {name}
        </Chip>
      ))}
      {links.map((link) => {
        const chip = chipOf(link)
        // Held in a constant so that the click handler below can rely on it being a string.
        const route = chip?.route
        return (
          chip && (
            <Chip
              key={link.id}
              icon={chip.icon}
              className={chip.done ? styles.done : undefined}
              removeLabel="Remove link"
              onRemove={() => void unlinkNote(link.id)}
              {...(route ? { onClick: () => void navigate(route) } : {})}
            >
              {chip.label}
            </Chip>
          )
        )
      })}
    </ChipRow>
  )
}
