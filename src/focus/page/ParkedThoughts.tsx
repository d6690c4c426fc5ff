import { useRef, useState } from 'react'
import { notesService } from '@/notes/notesService.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { ArrowUpRight, Plus, StickyNote, X } from '@/ui/icons/icons.tsx'
import { lineField, type Line } from '@/store/lineField.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { parkedThoughtsCardId } from '../end/SessionEndBody.tsx'
import { useTimer } from '@/timer/timerStore.tsx'
import type { ParkedThought } from '@/timer/timerTypes.ts'
import { parkedNoteContent } from './parkedNote.ts'
import styles from './SideCards.module.css'
import { useFocusTask } from './useFocusTask.ts'

const useLine = lineField()

/** Where a stray thought waits until the session is over. */
export function ParkedThoughts() {
  const { mode, sessionType, parked, addParked, removeParked, restoreParked } = useTimer()
  const { addTask, deleteTask } = useTasks()
  const task = useFocusTask()
  const toast = useToast()
  const work = useInFlight()
  const line = useLine(addParked)
  const [isInField, setInField] = useState(false)
  /** The session may end in the middle of a thought, which then keeps its field. */
  const isTyping = isInField || line.text !== ''
  const isUnderWay = mode === 'running' || mode === 'paused'
  if (!isTyping && (sessionType !== 'focus' || (!isUnderWay && parked.length === 0))) return null

  const turnIntoTask = async (thought: ParkedThought, index: number) => {
    let taskId = ''
    try {
      await changeWithUndo({
        message: 'Added as a task.',
        type: 'success',
        async change() {
          const fields = { title: thought.text, category: task?.category || 'Inbox', estimated_minutes: 0 }
          taskId = (await addTask(fields)).id
          removeParked(thought.id)
        },
        async restore() {
          await deleteTask(taskId)
          restoreParked(thought, index)
        },
      })
    } catch {
      toast?.showToast('Could not add the task', 'error')
    }
  }

  const remove = (thought: ParkedThought, index: number) =>
    changeWithUndo({
      message: 'Thought removed.',
      change: () => removeParked(thought.id),
      restore: () => restoreParked(thought, index),
    })

  const saveParkedToNotes = async () => {
    try {
      await notesService.create({
        title: `Parked thoughts · ${new Date().toLocaleString()}`,
        content: parkedNoteContent(parked),
        inbox: 1,
      })
    } catch {
      toast?.showToast('Could not save to Notes', 'error')
      return
    }
    // Not the whole list: a thought may have come in while these were written.
    for (const { id } of parked) removeParked(id)
    toast?.showToast('Saved to Notes', 'success')
  }

  return (
    <Card as="section" id={parkedThoughtsCardId} aria-label="Distraction parking lot" className={styles.card}>
      <header>
        <h2>Parking lot</h2>
        {parked.length > 0 && <span className={`caption ${styles.count}`}>{parked.length}</span>}
      </header>
      {(isUnderWay || isTyping) && <ParkInput line={line} onFocus={setInField} />}
      {parked.length > 0 ? (
        <ul className={styles.thoughts}>
          {parked.map((thought, index) => (
            <li key={thought.id}>
              <span>{thought.text}</span>
              {!isUnderWay && (
                <IconButton
                  label="Turn into a task"
                  size="sm"
                  icon={ArrowUpRight}
                  busy={work.isBusy(thought.id)}
                  onClick={() => void work.run(() => turnIntoTask(thought, index), thought.id)}
                />
              )}
              <IconButton label="Remove" size="sm" icon={X} onClick={() => void remove(thought, index)} />
            </li>
          ))}
        </ul>
      ) : (
        isUnderWay && <p className="hint">You&apos;ll deal with these after the session.</p>
      )}
      {!isUnderWay && parked.length > 0 && (
        <Button
          size="sm"
          icon={StickyNote}
          busy={work.isBusy('notes')}
          onClick={() => void work.run(saveParkedToNotes, 'notes')}
        >
          Save all to Notes
        </Button>
      )}
    </Card>
  )
}

type ParkInputProps = {
  readonly line: Line
  readonly onFocus: (hasFocus: boolean) => void
}

function ParkInput({ line: { text, setText, send }, onFocus }: ParkInputProps) {
  const input = useRef<HTMLInputElement>(null)
  return (
    <form
      className={styles.park}
      onSubmit={(event) => {
        event.preventDefault()
        void send()
        input.current?.focus()
      }}
    >
      <TextInput
        ref={input}
        value={text}
        onChange={setText}
        onFocus={() => onFocus(true)}
        onBlur={() => onFocus(false)}
        maxLength={200}
        placeholder="Stray thought? Park it here and keep going"
        aria-label="Park a thought"
      />
      <IconButton type="submit" label="Park it" icon={Plus} disabled={!text.trim()} />
    </form>
  )
}
