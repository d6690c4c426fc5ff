import { useRef, useState } from 'react'
import { Field } from '@/ui/controls/Field.tsx'
import { TextArea } from '@/ui/controls/TextInput.tsx'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import { Trophy } from '@/ui/icons/icons.tsx'
import type { GoalPhase } from '../goal.ts'
import type { GoalPerson } from '../people/goalPeople.ts'
import styles from './GoalDetailsPage.module.css'

type MilestoneReachedDialogProps = {
  readonly milestone: GoalPhase
  readonly people: readonly GoalPerson[]
  readonly onClose: () => void
  readonly onFinish: (note: string) => Promise<boolean>
}

/** The logbook of a shared goal belongs to all of its people. */
function readersText(people: readonly GoalPerson[]): string {
  const names = people.flatMap(({ isMe, name }) => (isMe ? [] : name))
  const readers = new Intl.ListFormat('en').format(names.length > 0 ? names : ['Everyone in this goal'])
  return `${readers} can read this in the logbook, and so can whoever joins later.`
}

/** A moment to notice what was done, and to keep a word of it. */
export function MilestoneReachedDialog({
  milestone,
  people,
  onClose,
  onFinish,
}: MilestoneReachedDialogProps) {
  const [note, setNote] = useState('')
  const field = useRef<HTMLTextAreaElement>(null)
  return (
    <SavingDialog
      isOpen
      onClose={onClose}
      holds={note}
      title="Milestone reached"
      maxWidth={480}
      initialFocus={field}
      cancelLabel="Not yet"
      saveLabel="Finish milestone"
      saveIcon={Trophy}
      onSave={() => onFinish(note.trim())}
    >
      <div className={`column ${styles.reached}`}>
        <p>
          You finished <b>{milestone.title}</b>. Take a second to notice it.
        </p>
        <Field label="What do you want to remember from it?" optional>
          <TextArea
            ref={field}
            rows={3}
            maxLength={400}
            placeholder="What worked, what you learned, what you'd do differently…"
            value={note}
            onChange={setNote}
          />
        </Field>
        {milestone.shared_id && <p className="hint">{readersText(people)}</p>}
      </div>
    </SavingDialog>
  )
}
