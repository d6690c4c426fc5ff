/*
 * Shows the dialog in which an event, a task or a rest is added, or an event is changed or
 * deleted. OpenEditor owns the one form state; the parts for times and for event details are
 * handed that form and send their changes back up. What can be saved is worked out from the form
 * on each render, and a null there keeps saving disabled. The calendar store is watched meanwhile,
 * so that an event deleted elsewhere turns the edit into a new item.
 */
import { format } from 'date-fns'
import { useRef, useState } from 'react'
import { dayKey, dayOfKey, hhmmToMinutes } from '@/dates/dates.ts'
import { ColorSwatches } from '@/ui/controls/ColorSwatches.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { Select } from '@/ui/controls/Select.tsx'
import { TextArea, TextInput } from '@/ui/controls/TextInput.tsx'
import { CalendarDays, CheckSquare, Moon, Trash2 } from '@/ui/icons/icons.tsx'
import { isAfterMouse } from '@/ui/dialogs/keysAfterMouse.ts'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import { useSaving } from '@/ui/dialogs/useSaving.ts'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { repeatOptions } from '@/dates/planOptions.ts'
import { useRows } from '@/store/useRows.ts'
import type { CalendarEvent } from '../calendarService.ts'
import { calendarStore } from '../calendarStore.ts'
import styles from './ItemEditor.module.css'
import {
  isAllDay,
  openedForm,
  rangeOf,
  valuesOf,
  withEndTime,
  withRepeat,
  withStartTime,
  type EditEventInitial,
  type EditorInitial,
  type EditorKind,
  type ItemForm,
  type ItemValues,
} from './itemForm.ts'

const eventColors = ['violet', 'blue', 'teal', 'green', 'amber', 'coral', 'rose', 'slate'] as const

export type { EditEventInitial, EditorInitial, EditorKind, ItemValues, NewItemInitial } from './itemForm.ts'

type ItemEditorProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  /**
   * Compared by identity: a different object while the editor is open fills the form anew and
   * drops what was typed, so a caller has to pass the same object from render to render.
   */
  readonly initial: EditorInitial | null
  /** `edited` is null for what is new. An answer of exactly false keeps the form open with everything typed. */
  readonly onSave: (values: ItemValues, edited: EditEventInitial | null) => unknown
  /** Answers whether anything was deleted: until then the form stays. */
  readonly onDelete: (event: CalendarEvent, occurrence: Date) => Promise<boolean>
}

const editorKinds = [
  { value: 'event', label: 'Event', icon: CalendarDays },
  { value: 'task', label: 'Task', icon: CheckSquare },
  { value: 'rest', label: 'Rest', icon: Moon },
] as const

/**
 * Typed as a record over EditorKind, so a new kind does not compile until it has its words here.
 */
const wordsOfKind: Readonly<Record<EditorKind, { readonly placeholder: string; readonly hint: string }>> = {
  event: {
    placeholder: 'Event title',
    hint: 'Events are things that happen at a time: meetings, classes, birthdays.',
  },
  task: {
    placeholder: 'What will you work on?',
    hint: 'Creates a task in Tasks (Inbox) with this time planned. Its length is your estimate.',
  },
  rest: {
    placeholder: 'Rest (optional label)',
    hint: 'Protected time. Find a time never puts anything here.',
  },
}

const repeatChoices = repeatOptions.map(({ id, label }) => ({ value: id, label }))
/**
 * The form keeps an event's color while another kind is selected, so the fixed hues are chosen
 * here and the color is there again on the way back to an event.
 */
const hueOf = ({ kind, color }: ItemForm) => (kind === 'event' ? color : kind === 'rest' ? 'slate' : 'blue')

/**
 * The form's state lives in OpenEditor, which is unmounted on closing. Opening again therefore
 * starts from `initial` and not from what was typed last time.
 */
export function CalendarItemEditor({ isOpen, initial, ...props }: ItemEditorProps) {
  return isOpen && initial ? <OpenEditor initial={initial} {...props} /> : null
}

function OpenEditor({
  initial,
  onClose,
  onSave,
  onDelete,
}: Omit<ItemEditorProps, 'isOpen' | 'initial'> & { readonly initial: EditorInitial }) {
  const [form, setForm] = useState(() => openedForm(initial))
  const [filledFrom, setFilledFrom] = useState(initial)
  // Setting state while rendering makes React render again at once, before the old form reaches
  // the screen. `filledFrom` has to be set along with the form, or the condition would hold again
  // and the rendering would not end.
  if (filledFrom !== initial) {
    setFilledFrom(initial)
    setForm(openedForm(initial))
  }
  // Merges into the latest form and not the one of this render, so two changes in a row both
  // count.
  const change = (fields: Partial<ItemForm>) => setForm((shown) => ({ ...shown, ...fields }))
  const titleField = useRef<HTMLInputElement>(null)
  // Another PC may delete the event while its form is open. What stands there can then be added anew.
  const isThere = useRows(calendarStore, ({ events }) => events.some(({ id }) => id === initial.event?.id))
  const deletion = useSaving(onClose)
  // The row may leave the store while the deletion is still running. Without `isSaving` the dialog
  // would then turn into one for a new item and announce its own deletion as somebody else's.
  const edited = initial.event && (isThere || deletion.isSaving) ? initial : null
  // A new item has no event to begin with, so it does not count as gone.
  const isGone = initial.event !== undefined && !edited
  const values = valuesOf(form)
  const words = wordsOfKind[form.kind]

  // `holds` blanks `kind` and `isEndChosen`, so that switching the type or choosing the same end
  // again is not taken for unsaved input. A title brought along for a new item counts as unsaved
  // from the start. When the event is gone, `onSave` receives null for `edited` and the values are
  // saved as something new.
  return (
    <SavingDialog
      isOpen
      onClose={onClose}
      holds={{ ...form, kind: null, isEndChosen: null }}
      unsavedAtFirst={!initial.event && Boolean(initial.title)}
      title={edited ? 'Edit event' : 'New'}
      maxWidth={520}
      className={styles.dialog}
      initialFocus={titleField}
      enterSaves
      aside={
        edited && (
          <Button
            variant="quiet"
            className={styles.delete}
            icon={Trash2}
            onClick={() => deletion.save(() => onDelete(edited.event, edited.occurrence))}
          >
            {edited.event.repeat ? 'Delete…' : 'Delete'}
          </Button>
        )
      }
      saveLabel={edited ? 'Save' : 'Add'}
      canSave={values !== null}
      onSave={() => values && onSave(values, edited)}
    >
      <div className={`column ${styles.form}`} data-hue={hueOf(form)}>
        {!edited && (
          <Segmented
            label="Type"
            fullWidth
            value={form.kind}
            options={editorKinds}
            onChange={(kind) => {
              // Just the kind changes: title, times, notes and even a ticked "All day" stay in the
              // form for the way back.
              change({ kind })
              // The arrows go on to the next kind; whoever has pressed one writes next.
              if (isAfterMouse()) titleField.current?.focus()
            }}
          />
        )}
        <div className="column">
          <TextInput
            ref={titleField}
            size="lg"
            className={styles.title}
            icon={<span className={styles.dot} />}
            aria-label="Title"
            maxLength={120}
            placeholder={words.placeholder}
            value={form.title}
            onChange={(title) => change({ title })}
          />
          <p role={isGone ? 'status' : undefined} className={`hint ${styles.hint}`}>
            {isGone
              ? 'This event has been deleted meanwhile. "Add" makes a new one of what stands here.'
              : words.hint}
          </p>
        </div>
        <When form={form} onChange={setForm} />
        {form.kind === 'event' && (
          <EventFields
            form={form}
            onChange={change}
            onRepeat={(repeat) => setForm((shown) => withRepeat(shown, repeat))}
          />
        )}
      </div>
    </SavingDialog>
  )
}

/**
 * Passes functions from form to form upwards instead of single fields, because choosing a start
 * may move the end too, and that has to be worked out from the latest form.
 */
function When({
  form,
  onChange,
}: {
  readonly form: ItemForm
  readonly onChange: (change: (form: ItemForm) => ItemForm) => void
}) {
  // Not the same as `form.allDay`, which may still be ticked from an event after switching to a
  // task. A task keeps its hours.
  const allDay = isAllDay(form)
  const end = rangeOf(form)?.end
  // A party on 5 March from 23:00 to 02:00 ends on the 6th, so the day is shown beside the times.
  // Without a range there is no end to show.
  const endsLater = end && dayKey(end) !== form.date
  // Turns false as soon as "Repeat" is emptied, which brings the date picker back for what is now
  // a single event.
  const isSeries = form.series !== null && form.repeat !== ''
  // A series shows the day it began as plain text, and a cleared date is ignored, so the form
  // keeps its day. `typedNear` is the middle of the twelve hours after the start: for 19:00 it is
  // (1140 + 360) % 1440 = 60, or 01:00. A task has no "All day" box, so its second row appears
  // just for an end on a later day.
  return (
    <div className={`column ${styles.when}`}>
      <div className={`row ${styles.times}`}>
        {isSeries ? (
          <span className={styles.since}>Since {format(dayOfKey(form.date)!, 'EEE, MMM d, yyyy')}</span>
        ) : (
          <DateTimePicker
            mode="date"
            ariaLabel="Date"
            placeholder="Pick a date"
            value={form.date}
            onChange={(date) => date && onChange((shown) => ({ ...shown, date }))}
          />
        )}
        {!allDay && (
          <span className={`row ${styles.hours}`}>
            <DateTimePicker
              mode="time"
              ariaLabel="Start time"
              placeholder="Start"
              value={form.startTime}
              onChange={(time) => onChange((shown) => withStartTime(shown, time))}
            />
            <span className="hint">to</span>
            <DateTimePicker
              mode="time"
              ariaLabel="End time"
              placeholder="End"
              // Of the two times with these digits, the one that follows the start.
              typedNear={(hhmmToMinutes(form.startTime) + 6 * 60) % (24 * 60)}
              value={form.endTime}
              onChange={(time) => onChange((shown) => withEndTime(shown, time))}
            />
          </span>
        )}
      </div>
      {(form.kind !== 'task' || endsLater) && (
        <div className={`row ${styles.allDay}`}>
          {form.kind !== 'task' && (
            <Checkbox
              checked={form.allDay}
              onChange={(checked) => onChange((shown) => ({ ...shown, allDay: checked }))}
            >
              All day
            </Checkbox>
          )}
          {endsLater && <span className={`hint ${styles.hint}`}>Ends {format(end, 'EEE, MMM d')}</span>}
        </div>
      )}
      {isSeries && <p className={`hint ${styles.hint}`}>Changes count for every event of the series.</p>}
    </div>
  )
}

/**
 * Repetition has its own callback because it can change more than its field: when a series stops
 * repeating, the form moves from the series' first day to the clicked one. The other fields are
 * merged in as they are.
 */
function EventFields({
  form,
  onChange,
  onRepeat,
}: {
  readonly form: ItemForm
  readonly onChange: (fields: Partial<ItemForm>) => void
  readonly onRepeat: (repeat: string) => void
}) {
  return (
    <>
      <div className={styles.pair}>
        <Field label="Repeat">
          <Select value={form.repeat} options={repeatChoices} onChange={onRepeat} />
        </Field>
        <Field label="Where" optional>
          <TextInput maxLength={2000} value={form.place} onChange={(place) => onChange({ place })} />
        </Field>
      </div>
      <ColorSwatches colors={eventColors} value={form.color} onChange={(color) => onChange({ color })} />
      <Field label="Notes" optional>
        <TextArea rows={2} maxLength={20_000} value={form.notes} onChange={(notes) => onChange({ notes })} />
      </Field>
    </>
  )
}
