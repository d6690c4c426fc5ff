/*
 * Shows the tasks linked to a note, offers open tasks to link, and can switch to a form that
 * creates a new one. The popover holds only the choice between the two views; the list derives its
 * rows from the task store and the note's links. Linking and unlinking go through the note
 * actions, and the list follows when the links change.
 */
import { useState, type RefObject } from 'react'
import { useNavigate } from 'react-router-dom'
import { oneLine } from '@/dates/dates.ts'
import { isTaskDone } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { CheckCircle2, Circle, Plus, Search, X } from '@/ui/icons/icons.tsx'
import { Popover } from '@/ui/menus/Popover.tsx'
import { menuRule } from '@/ui/menus/placement.ts'
import type { Note } from '../note.ts'
import { linkNote, unlinkNote } from '../noteActions.ts'
import { NewLinkedTask } from './NewLinkedTask.tsx'
import { useNoteLinks } from './NoteChips.tsx'
import styles from './popovers.module.css'

type LinkedTasksPopoverProps = {
  readonly note: Note
  readonly anchor: RefObject<HTMLElement | null>
  /** What was selected in the text becomes the title of a new task. */
  readonly selectionText: string
  readonly onClose: () => void
}

/**
 * Counted after filtering, so finished or already linked tasks take up none of the six places.
 */
const mostFound = 6

export function LinkedTasksPopover({ note, anchor, selectionText, onClose }: LinkedTasksPopoverProps) {
  // Both views share one popover, so switching does not close it. The list is unmounted meanwhile,
  // and its search is empty again on the way back.
  const [isCreating, setCreating] = useState(false)
  // Without a selection the note's own title is suggested for the new task. It is cut to 160
  // characters, the same limit as the title field of the form.
  return (
    <Popover
      role="dialog"
      aria-label="Tasks linked to this note"
      className={`column ${styles.large}`}
      anchor={anchor}
      rule={menuRule('end')}
      firstFocus={(box) => box.querySelector('input')}
      onClose={onClose}
    >
      {isCreating ? (
        <NewLinkedTask
          note={note}
          initialTitle={oneLine(selectionText || note.title).slice(0, 160)}
          onBack={() => setCreating(false)}
        />
      ) : (
        <LinkedTasks note={note} onCreate={() => setCreating(true)} />
      )}
    </Popover>
  )
}

function LinkedTasks({ note, onCreate }: { readonly note: Note; readonly onCreate: () => void }) {
  const navigate = useNavigate()
  const tasks = useTasks((value) => value.tasks)
  // Links to goals and events are left out here; the note's chips show those.
  const links = useNoteLinks(note.id).filter((link) => link.target_type === 'task')
  const [search, setSearch] = useState('')
  const words = search.trim().toLowerCase()
  // A task is offered when it is open, not linked yet and its title contains the search. An empty
  // search matches all titles, so up to six suggestions show before anything is typed. Once a link
  // reaches the rows, its task moves from here to the list above.
  const found = tasks
    .filter(
      (task) =>
        !isTaskDone(task) &&
        !links.some((link) => link.target_id === task.id) &&
        task.title.toLowerCase().includes(words),
    )
    .slice(0, mostFound)

  return (
    <>
      <h3>Linked tasks</h3>
      {links.length === 0 && (
        <p className="caption">
          No tasks linked yet. Link one you already have, or turn a line of this note into a task.
        </p>
      )}
      {links.map((link) => {
        // The link can outlive its task, so this may be undefined. The row is still drawn, with a
        // plain text in place of the button, because otherwise the user could not remove the link
        // here.
        const task = tasks.find(({ id }) => id === link.target_id)
        return (
          <div key={link.id} className={`row ${styles.linked}`}>
            {isTaskDone(task) ? (
              <CheckCircle2 size={16} aria-label="Done" />
            ) : (
              <Circle size={16} aria-label="Not done" />
            )}
            {task ? (
              <button type="button" className="truncate grow" onClick={() => void navigate('/tasks')}>
                {task.title}
              </button>
            ) : (
              <span className="truncate grow" title="This task was removed">
                Task (removed)
              </span>
            )}
            <IconButton
              size="sm"
              label={task ? `Unlink ${task.title}` : 'Unlink task'}
              icon={X}
              tooltip={false}
              title="Unlink"
              onClick={() => void unlinkNote(link.id)}
            />
          </div>
        )
      })}
      <TextInput
        size="sm"
        type="search"
        icon={Search}
        placeholder="Link a task: search open tasks"
        aria-label="Link a task: search open tasks"
        value={search}
        onChange={setSearch}
      />
      <div>
        {found.map(({ id, title }) => (
          <button
            key={id}
            type="button"
            className={`row pressable ${styles.entry}`}
            title={`Link "${title}"`}
            onClick={() => void linkNote(note.id, 'task', id)}
          >
            <Plus size={15} />
            <span className="truncate grow">{title}</span>
          </button>
        ))}
        {words && found.length === 0 && <p className="caption">No open task matches.</p>}
      </div>
      <Button size="sm" icon={Plus} onClick={onCreate}>
        Create a task from this note
      </Button>
    </>
  )
}
