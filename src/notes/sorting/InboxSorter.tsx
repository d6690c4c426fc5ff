import { useState } from 'react'
import { goalStatusBucket } from '@/goals/goalRules.ts'
import { useGoals } from '@/goals/goalsStore.tsx'
import { taskPriority } from '@/tasks/task.ts'
import { lineField } from '@/store/lineField.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { Select } from '@/ui/controls/Select.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useCloseWithCare } from '@/ui/dialogs/useCloseWithCare.ts'
import { useInFlight, type InFlight } from '@/ui/dialogs/useInFlight.ts'
import { Archive, CheckSquare, Plus, Sparkles, StickyNote, Trash2 } from '@/ui/icons/icons.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { isInView } from '../list/noteViews.ts'
import { noteSnippet } from '../list/snippets.ts'
import type { Note } from '../note.ts'
import { createLabel, trashNote } from '../noteActions.ts'
import { notesService, type Sorting } from '../notesService.ts'
import { useNoteRows } from '../useNoteRows.ts'
import styles from './InboxSorter.module.css'
import { keepSorted, newIn, unsort } from './sortNote.ts'

type InboxSorterProps = {
  readonly onClose: () => void
  /** How many of the oldest to go through; null for all. */
  readonly limit: number | null
}

const useNewLabel = lineField()
const nothing = new Map<string, readonly string[]>()

type Choices = Pick<Sorting, 'labels' | 'goalId'>
const noChoices: Choices = { labels: {}, goalId: null }

/** One capture after the other, the oldest first, until each has a place. */
export function InboxSorter({ onClose, limit }: InboxSorterProps) {
  const { notes, labelsOf } = useNoteRows()
  const inbox = notes
    .filter((note) => isInView(note, 'inbox', nothing))
    .toSorted((a, b) => (a.created_at < b.created_at ? -1 : 1))
  const isInInbox = (id: string) => inbox.some((note) => note.id === id)
  const [queue] = useState(() => inbox.slice(0, limit ?? undefined).map(({ id }) => id))
  const sorted = queue.filter((id) => !isInInbox(id)).length
  const [position, setPosition] = useState(0)
  // One that was deleted elsewhere meanwhile is passed over.
  const at = queue.findIndex((id, index) => index >= position && notes.some((note) => note.id === id))
  const note = notes.find(({ id }) => id === queue[at])
  const [chosen, setChosen] = useState({ for: '', choices: noChoices })
  const choices = chosen.for === note?.id ? chosen.choices : noChoices
  const own = labelsOf.get(note?.id ?? '') ?? []
  const changedLabels = Object.entries(choices.labels).filter(([id, on]) => on !== own.includes(id))
  const saving = useInFlight()
  const close = useCloseWithCare(onClose, [changedLabels, choices.goalId], false, saving.isBusy())

  return (
    <Modal isOpen title="Sort the inbox" maxWidth={600} onClose={close}>
      {note ? (
        <SortStep
          key={note.id}
          note={note}
          position={at}
          count={queue.length}
          own={own}
          choices={choices}
          onChoose={(change) => setChosen({ for: note.id, choices: { ...choices, ...change } })}
          saving={saving}
          onNext={() => {
            // Another PC may have sorted some of them, too.
            const next = queue.findIndex((id, index) => index > at && isInInbox(id))
            setPosition(next < 0 ? queue.length : next)
          }}
        />
      ) : (
        <EmptyState
          icon={Sparkles}
          title={inbox.length === 0 ? 'Inbox zero' : `${sorted} sorted`}
          text={
            inbox.length === 0
              ? 'Everything has a place. Your head is clear.'
              : `${inbox.length} still in the Inbox. Sort the rest another time.`
          }
          action={
            <Button variant="primary" onClick={onClose}>
              Done
            </Button>
          }
        />
      )}
    </Modal>
  )
}

type SortStepProps = {
  readonly note: Note
  readonly position: number
  readonly count: number
  /** The labels that the note carries. */
  readonly own: readonly string[]
  readonly choices: Choices
  readonly onChoose: (change: Partial<Choices>) => void
  readonly saving: InFlight
  readonly onNext: () => void
}

function SortStep({ note, position, count, own, choices, onChoose, saving, onNext }: SortStepProps) {
  const { labels } = useNoteRows()
  const goals = useGoals((value) => value.goals).filter((goal) => goalStatusBucket(goal) === 'active')
  const { addTask, deleteTask } = useTasks(({ addTask, deleteTask }) => ({ addTask, deleteTask }))
  const toast = useToast()
  const isOn = (id: string) => choices.labels[id] ?? own.includes(id)
  const newLabel = useNewLabel((name) => createLabel(name, note.id), note.id)
  const { run, isBusy } = saving

  const turnIntoTask = async (choices: Sorting): Promise<boolean> => {
    const sorting = newIn({ ...choices, isArchived: true }, note.id)
    let taskId = ''
    try {
      return await changeWithUndo({
        message: 'Added as a task.',
        async change() {
          const task = await addTask(
            {
              title: note.title || noteSnippet(note.plain_text, '', 80) || 'Untitled',
              description: note.plain_text,
              category: 'Inbox',
              priority: taskPriority.MEDIUM,
            },
            ({ id }) => notesService.sortingStatements(note.id, { ...sorting, taskId: id }),
          )
          taskId = task.id
        },
        async restore() {
          await unsort(note.id, sorting)
          await deleteTask(taskId)
        },
      })
    } catch {
      toast?.showToast('Could not save that. Please try again.', 'error')
      return false
    }
  }

  /** A note that could not be sorted stays in sight. */
  const sort = (work: () => Promise<boolean>) =>
    void run(async () => {
      if (await work()) onNext()
    })
  /** A label that is still being typed is meant, too. */
  const sortInto = (work: (sorting: Sorting) => Promise<boolean>) =>
    sort(async () => (await newLabel.send()) && work(choices))

  return (
    <div className={styles.step}>
      <div className={`row caption ${styles.progress}`}>
        <span>
          {position + 1} of {count}
        </span>
        <progress max={count} value={position} aria-label="Sorted so far" />
      </div>
      <div className={styles.note}>
        <h4>{note.title || 'Untitled'}</h4>
        {note.plain_text && <p>{note.plain_text.slice(0, 600)}</p>}
      </div>
      <div className={styles.labels}>
        <span className={styles.caption}>Labels</span>
        <ChipRow label="Labels">
          {labels.map((label) => (
            <Chip
              key={label.id}
              selected={isOn(label.id)}
              onClick={() => onChoose({ labels: { ...choices.labels, [label.id]: !isOn(label.id) } })}
            >
              {label.name}
            </Chip>
          ))}
          <span className={styles.newLabel}>
            <TextInput
              size="sm"
              maxLength={30}
              placeholder="New label"
              aria-label="New label"
              value={newLabel.text}
              onChange={newLabel.setText}
              onKeyDown={newLabel.onKeyDown}
            />
            <IconButton size="sm" label="Add label" icon={Plus} onClick={() => void newLabel.send()} />
          </span>
        </ChipRow>
      </div>
      {goals.length > 0 && (
        <Field label="Link to a goal" optional>
          <Select
            value={choices.goalId ?? ''}
            options={[
              { value: '', label: 'No goal' },
              ...goals.map(({ id, title }) => ({ value: id, label: title })),
            ]}
            onChange={(goalId) => onChoose({ goalId: goalId || null })}
          />
        </Field>
      )}
      <div className={`wrap ${styles.actions}`}>
        <Button
          variant="primary"
          icon={StickyNote}
          disabled={isBusy()}
          onClick={() => sortInto((sorting) => keepSorted(note.id, sorting))}
        >
          Keep as note
        </Button>
        <Button icon={CheckSquare} disabled={isBusy()} onClick={() => sortInto(turnIntoTask)}>
          Turn into task
        </Button>
        <Button
          icon={Archive}
          disabled={isBusy()}
          onClick={() => sortInto((sorting) => keepSorted(note.id, { ...sorting, isArchived: true }))}
        >
          Archive
        </Button>
        <Button icon={Trash2} disabled={isBusy()} onClick={() => sort(() => trashNote(note.id))}>
          Delete
        </Button>
        <Button variant="quiet" disabled={isBusy()} onClick={onNext}>
          Skip
        </Button>
      </div>
    </div>
  )
}
