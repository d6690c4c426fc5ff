import { useEffect, useRef, useState, type ReactNode } from 'react'
import { ChoiceChips } from '@/ui/controls/ChoiceChips.tsx'
import { TextArea } from '@/ui/controls/TextInput.tsx'
import { AlignLeft, CalendarDays, Flag, Target } from '@/ui/icons/icons.tsx'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import {
  DateTimePicker,
  EstimatePicker,
  resolveEstimateMinutes,
  type EstimateChoice,
} from '@/ui/pickers/index.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { Switch } from '@/ui/controls/Switch.tsx'
import type { TaskCategory } from '../categories/categories.ts'
import { CategoryChooser } from '../categories/CategoryChooser.tsx'
import styles from './NewTaskDialog.module.css'
import { dayKey, priorityLabels, taskPriority, toDateTimeInputValue, type NewTask } from '../task.ts'
import { duePreset } from '../taskDates.ts'

export type NewTaskDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly categories: readonly TaskCategory[]
  readonly initialCategory: string
  readonly initialToToday: boolean
  /** Answers false when it could not be saved; the user has been told. */
  readonly onCreate: (fields: NewTask, options: { readonly addToToday: boolean }) => Promise<unknown>
  /** Missing once there are as many categories as the user may create. */
  readonly onNewCategory?: (() => void) | undefined
}

const newTaskDueChoices = [
  { value: 'none', label: 'No date', quiet: true },
  { value: 'today', label: 'Today' },
  { value: 'tomorrow', label: 'Tomorrow' },
  { value: 'next-week', label: 'Next week' },
  { value: 'pick', label: 'Pick…', movesFocus: true },
] as const
type DueChoice = (typeof newTaskDueChoices)[number]['value']

const priorityOptions = priorityLabels.map((label, value) => ({ value, label }))

export function NewTaskDialog({ isOpen, ...props }: NewTaskDialogProps) {
  return isOpen ? <OpenNewTaskDialog {...props} /> : null
}

function OpenNewTaskDialog({
  onClose,
  categories,
  initialCategory,
  initialToToday,
  onCreate,
  onNewCategory,
}: Omit<NewTaskDialogProps, 'isOpen'>) {
  const [title, setTitle] = useState('')
  const [description, setDescription] = useState('')
  const [hasDetails, setHasDetails] = useState(false)
  const [pickedCategory, setPickedCategory] = useState(initialCategory)
  const [priority, setPriority] = useState<number>(taskPriority.LOW)
  const [due, setDue] = useState<{ readonly choice: DueChoice; readonly value: string }>({
    choice: 'none',
    value: '',
  })
  const [estimate, setEstimate] = useState<EstimateChoice | null>(null)
  const [customMinutes, setCustomMinutes] = useState('20')
  const [asksEstimate, setAsksEstimate] = useState(false)
  const [addToToday, setAddToToday] = useState(initialToToday)
  const titleField = useRef<HTMLInputElement>(null)
  const estimateField = useRef<HTMLDivElement>(null)

  // A category made from here arrives as the new initial one.
  const [asked, setAsked] = useState(initialCategory)
  if (asked !== initialCategory) {
    setAsked(initialCategory)
    setPickedCategory(initialCategory)
  }
  const category = categories.some((entry) => entry.name === pickedCategory)
    ? pickedCategory
    : (categories[0]?.name ?? '')

  useEffect(() => {
    if (asksEstimate) estimateField.current?.scrollIntoView({ block: 'nearest' })
  }, [asksEstimate])

  const chooseDue = (choice: DueChoice) =>
    setDue({
      choice,
      value: choice === 'none' || choice === 'pick' ? '' : toDateTimeInputValue(duePreset(choice)),
    })

  const save = () => {
    if (estimate === null) {
      setAsksEstimate(true)
      return false
    }
    return onCreate(
      {
        title: title.trim(),
        description: description.trim(),
        category,
        priority,
        due_at: due.value ? new Date(due.value).toISOString() : null,
        estimated_minutes: resolveEstimateMinutes(estimate, customMinutes),
        focus_date: addToToday ? dayKey() : null,
        is_today_focus: addToToday ? 1 : 0,
      },
      { addToToday },
    )
  }

  return (
    <SavingDialog
      isOpen
      onClose={onClose}
      holds={{ title, description, due, estimate, customMinutes, priority }}
      title="New task"
      className={styles.dialog}
      initialFocus={titleField}
      aside="Ctrl + Enter to save"
      saveLabel="Create task"
      savingLabel="Saving…"
      canSave={title.trim() !== '' && category !== ''}
      onIncomplete={() => titleField.current?.focus()}
      onSave={save}
    >
      <div className={`column ${styles.form}`}>
        <div className={`column ${styles.words}`}>
          <input
            ref={titleField}
            type="text"
            className={`name ${styles.title}`}
            placeholder="What do you want to get done?"
            aria-label="Task title"
            autoComplete="off"
            maxLength={160}
            value={title}
            onChange={(event) => setTitle(event.target.value)}
          />
          {hasDetails ? (
            <TextArea
              autoFocus
              rows={3}
              placeholder="Notes, links, or the first small step…"
              aria-label="Description"
              value={description}
              onChange={setDescription}
            />
          ) : (
            <button
              type="button"
              className={`hint inline ${styles.addDetails}`}
              onClick={() => setHasDetails(true)}
            >
              <AlignLeft size={15} />
              Add details
            </button>
          )}
        </div>

        <Row label="Category">
          <CategoryChooser
            categories={categories}
            value={category}
            onChange={setPickedCategory}
            onNew={onNewCategory}
          />
        </Row>

        <Row icon={<Flag size={14} />} label="Priority">
          <Segmented label="Priority" value={priority} options={priorityOptions} onChange={setPriority} />
        </Row>

        <Row icon={<CalendarDays size={14} />} label="Due">
          <div className={`row ${styles.due}`}>
            <ChoiceChips
              label="Due date"
              options={newTaskDueChoices}
              value={due.choice}
              onChoose={chooseDue}
            />
            {due.choice !== 'none' && (
              <DateTimePicker
                key={due.choice}
                ariaLabel="Due date and time"
                autoOpen={due.choice === 'pick'}
                value={due.value}
                onChange={(value) => setDue({ ...due, value })}
              />
            )}
          </div>
        </Row>

        <div ref={estimateField}>
          <EstimatePicker
            choice={estimate}
            customMinutes={customMinutes}
            showHint={asksEstimate}
            onChoose={(choice) => {
              setEstimate(choice)
              setAsksEstimate(false)
            }}
            onCustomChange={setCustomMinutes}
          />
        </div>

        <label className={`row name pressable ${styles.today}`}>
          <Target size={18} />
          <span>
            Add to Today's Focus
            <small>Only if you plan to do it today.</small>
          </span>
          <Switch label="Add to Today's Focus" checked={addToToday} onChange={setAddToToday} />
        </label>
      </div>
    </SavingDialog>
  )
}

function Row({
  icon,
  label,
  children,
}: {
  readonly icon?: ReactNode
  readonly label: string
  readonly children: ReactNode
}) {
  return (
    <div className={`column ${styles.row}`}>
      <span className={`row ${styles.label}`}>
        {icon}
        {label}
      </span>
      {children}
    </div>
  )
}
