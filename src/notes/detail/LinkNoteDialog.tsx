/*
 * Lets the user search active goals or open tasks and link one of them to a note. Both kinds are
 * brought into one entry shape, filtered by title and cut to a limit, so a single list can show
 * either. The chosen kind goes along with the picked id to `linkNote`, and the dialog closes once
 * that succeeds.
 */
import { useState } from 'react'
import { goalStatusBucket } from '@/goals/goalRules.ts'
import { useGoals } from '@/goals/goalsStore.tsx'
import { isTaskDone } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { CheckSquare, Search, Target } from '@/ui/icons/icons.tsx'
import { linkNote } from '../noteActions.ts'
import styles from './popovers.module.css'

/**
 * The cut comes after the search, so an entry beyond the first 30 can still be reached by typing
 * part of its title.
 */
const mostEntries = 30
/**
 * `as const` keeps the values as the literals 'goal' and 'task', which is what the `kind` state
 * accepts; plain strings would not fit.
 */
const kinds = [
  { value: 'goal', label: 'Goal', icon: Target },
  { value: 'task', label: 'Task', icon: CheckSquare },
] as const

type LinkNoteDialogProps = {
  readonly noteId: string
  readonly isOpen: boolean
  readonly onClose: () => void
}

/**
 * The inner dialog is mounted only while open, so each opening starts again with goals and an
 * empty search, and the goal and task stores are not read while it is closed.
 */
export function LinkNoteDialog({ isOpen, ...props }: LinkNoteDialogProps) {
  return isOpen ? <OpenDialog {...props} /> : null
}

function OpenDialog({ noteId, onClose }: Omit<LinkNoteDialogProps, 'isOpen'>) {
  const [kind, setKind] = useState<'goal' | 'task'>('goal')
  const [search, setSearch] = useState('')
  const goals = useGoals((value) => value.goals)
  const tasks = useTasks((value) => value.tasks)
  // Goals outside the active bucket and finished tasks are left out before the search. `aside` is
  // empty for goals and for tasks without a category, and the row then omits it.
  const entries =
    kind === 'goal'
      ? goals
          .filter((goal) => goalStatusBucket(goal) === 'active')
          .map(({ id, title, emoji }) => ({
            id,
            title,
            icon: <EmojiIcon e={emoji || '🎯'} size={17} />,
            aside: '',
          }))
      : tasks
          .filter((task) => !isTaskDone(task))
          .map(({ id, title, category }) => ({
            id,
            title,
            icon: <CheckSquare size={17} />,
            aside: category ?? '',
          }))
  // The whole input is one piece of text to find: " Run " becomes "run" and matches "Morning run",
  // but "run morning" does not. An empty search matches every title, so the first 30 entries show.
  const words = search.trim().toLowerCase()
  const shown = entries.filter(({ title }) => title.toLowerCase().includes(words)).slice(0, mostEntries)

  const pick = async (id: string) => {
    // When the link was not made the dialog stays open with its search, so the user can pick
    // again.
    if (await linkNote(noteId, kind, id)) onClose()
  }
  return (
    <Modal isOpen title="Link this note" maxWidth={460} onClose={onClose}>
      <div className={`column ${styles.form}`}>
        <Segmented fullWidth label="Link to" value={kind} options={kinds} onChange={setKind} />
        <TextInput
          autoFocus
          type="search"
          icon={Search}
          placeholder={`Search ${kind === 'goal' ? 'goals' : 'open tasks'}`}
          aria-label="Search"
          value={search}
          onChange={setSearch}
        />
        <div className={styles.list}>
          {shown.map(({ id, title, icon, aside }) => (
            <button
              key={id}
              type="button"
              className={`row pressable ${styles.entry}`}
              onClick={() => void pick(id)}
            >
              {icon}
              <span className="truncate grow">{title}</span>
              {aside && <small className="caption">{aside}</small>}
            </button>
          ))}
          {shown.length === 0 && <p className="caption">Nothing found.</p>}
        </div>
        <p className="caption">
          Linked notes show on the goal's page. To link another note, type <Kbd keys={['[[']} /> in the text.
        </p>
      </div>
    </Modal>
  )
}
