/*
 * Collects the fields of a milestone in a dialog, for a new one as well as for one being edited.
 * The outer component mounts the inner form just while the dialog is open, and the inner form
 * keeps four drafts as plain strings. Those drafts go to the dialog as what it holds, and on
 * saving they become row fields: texts are trimmed and days are turned back into timestamps.
 * Nothing is written here, since the owner's promise decides whether the dialog may close.
 */
import { useRef, useState } from 'react'
import { Field } from '@/ui/controls/Field.tsx'
import { TextArea, TextInput } from '@/ui/controls/TextInput.tsx'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import type { GoalPhase, MilestoneFields } from '../goal.ts'
import { dayAtNoon, deadlineDayText } from '../goalDays.ts'
import styles from './MilestoneForm.module.css'

type MilestoneFormProps = {
  readonly isOpen: boolean
  /** None for a new one. */
  readonly milestone: GoalPhase | null
  readonly onClose: () => void
  /** False keeps the dialog open. */
  readonly onSave: (fields: MilestoneFields) => Promise<boolean>
}

/**
 * Closing unmounts the form and so drops its drafts. State takes its initial value on mount alone,
 * so a form left mounted would still show the former milestone's texts when opened for another
 * one.
 */
export const MilestoneForm = ({ isOpen, ...props }: MilestoneFormProps) =>
  isOpen ? <OpenMilestoneForm {...props} /> : null

function OpenMilestoneForm({ milestone, onClose, onSave }: Omit<MilestoneFormProps, 'isOpen'>) {
  const titleField = useRef<HTMLInputElement>(null)
  const [title, setTitle] = useState(milestone?.title ?? '')
  const [description, setDescription] = useState(milestone?.description ?? '')
  // The pickers work with day texts while the row holds timestamps, so days are converted here on
  // the way in and by `dayAtNoon` on the way out. A day that was taken off is saved as null.
  const [start, setStart] = useState(() => deadlineDayText(milestone?.start_date))
  const [due, setDue] = useState(() => deadlineDayText(milestone?.deadline))

  return (
    <SavingDialog
      isOpen
      onClose={onClose}
      holds={{ title, description, start, due }}
      title={milestone ? 'Edit milestone' : 'New milestone'}
      maxWidth={480}
      initialFocus={titleField}
      enterSaves
      canSave={title.trim() !== ''}
      saveLabel={milestone ? 'Save' : 'Add milestone'}
      onSave={() =>
        onSave({
          title: title.trim(),
          description: description.trim(),
          start_date: dayAtNoon(start),
          deadline: dayAtNoon(due),
        })
      }
    >
      <div className={`column ${styles.form}`}>
        <div>
          <TextInput
            ref={titleField}
            size="lg"
            placeholder="e.g. Finish the design"
            aria-label="Milestone title"
            maxLength={100}
            value={title}
            onChange={setTitle}
          />
          <p className={`hint ${styles.hint}`}>
            A milestone is a checkpoint you can see: "Prototype works", "First 5K run".
          </p>
        </div>
        <Field label='What does "done" look like?' optional>
          <TextArea rows={2} maxLength={300} value={description} onChange={setDescription} />
        </Field>
        <div className={styles.days}>
          <Day label="Start" name="Start date" none="No start date" value={start} onChange={setStart} />
          <Day label="Due" name="Due date" none="No due date" value={due} onChange={setDue} />
        </div>
      </div>
    </SavingDialog>
  )
}

type DayProps = {
  readonly label: string
  readonly name: string
  readonly none: string
  readonly value: string
  readonly onChange: (day: string) => void
}

/**
 * The visible label is not tied to the picker, so `name` gives the control an accessible name of
 * its own.
 */
const Day = ({ label, name, none, value, onChange }: DayProps) => (
  <div className={`column ${styles.day}`}>
    <span>
      {label} <em className={styles.optional}>(optional)</em>
    </span>
    <DateTimePicker
      mode="date"
      optional
      ariaLabel={name}
      placeholder={none}
      value={value}
      onChange={onChange}
    />
  </div>
)
