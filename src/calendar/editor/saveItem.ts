import { format } from 'date-fns'
import { formatTimeRange } from '@/dates/dates.ts'
import { formChanges } from '@/store/formChanges.ts'
import { oneOf } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import type { NewTask } from '@/tasks/task.ts'
import { succeeds } from '@/store/succeeds.ts'
import type { CalendarVisit } from '../calendarVisit.ts'
import { addEvent, addRest, updateEvent } from '../calendarWrites.ts'
import {
  openedForm,
  valuesOf,
  type EditEventInitial,
  type EditorKind,
  type ItemValues,
  type NewItemInitial,
} from './itemForm.ts'

/** The kind made last. Rest is made once in a while, and what comes after it is none. */
const createKind = storedValue<Exclude<EditorKind, 'rest'>>({
  key: 'calendar_create_kind',
  fallback: 'event',
  parse: oneOf('event', 'task'),
  plainText: true,
  follows: true,
})

/** A task of no list. Says itself when it could not be written. */
export async function addInboxTask(
  visit: CalendarVisit,
  fields: Omit<NewTask, 'category' | 'priority'>,
): Promise<boolean> {
  const written = await succeeds(visit.addTask({ ...fields, category: 'Inbox', priority: 1 }))
  if (!written) visit.showToast('Could not add the task. Try again.', 'error')
  return written
}

/** The columns of an event that the form stands for. */
const eventFieldsOf = ({ title, start, end, allDay, place, color, repeat, notes }: ItemValues) => ({
  title,
  start_at: start.toISOString(),
  end_at: end.toISOString(),
  all_day: allDay ? 1 : 0,
  place,
  color,
  repeat: repeat || null,
  notes,
})
const when = ['start_at', 'end_at', 'all_day']

const wordsOf = (between: string, ...texts: readonly string[]) => texts.filter(Boolean).join(between)

async function saveNew(visit: CalendarVisit, values: ItemValues): Promise<boolean> {
  const { kind, title, start, end, allDay, minutes, place, notes } = values
  const { start_at, end_at } = eventFieldsOf(values)
  if (kind !== 'rest') createKind.set(kind)
  let message: string
  let adding: Promise<boolean>
  if (kind === 'rest') {
    message = 'Rest protected. Find a time will leave it free.'
    // It has nothing but its label for what was written before it became a rest.
    adding = addRest(visit, { start_at, end_at, all_day: allDay, label: wordsOf(' · ', title, place, notes) })
  } else if (kind === 'event') {
    message = `Added: ${title}`
    adding = addEvent(visit, eventFieldsOf(values))
  } else {
    message = `Task planned: ${format(start, 'EEE')} ${formatTimeRange(start, end)} (in Tasks, Inbox)`
    const plan = { planned_start: start_at, planned_minutes: minutes, estimated_minutes: minutes }
    adding = addInboxTask(visit, { title, description: wordsOf('\n', place, notes), ...plan })
  }
  if (!allDay) visit.showTime(start)
  const written = await adding
  if (written) visit.showToast(message, 'success')
  return written
}

async function saveEvent(
  visit: CalendarVisit,
  edited: EditEventInitial,
  values: ItemValues,
): Promise<boolean> {
  const opened = valuesOf(openedForm(edited))
  const changes = formChanges(opened ? eventFieldsOf(opened) : {}, eventFieldsOf(values), [when])
  if (Object.keys(changes).length === 0) return true
  // Skipped days and a last day belong to a series.
  const fields = changes.repeat === null ? { ...changes, exdates: null, repeat_until: null } : changes
  return updateEvent(visit, edited.event, fields, { message: 'Event updated', type: 'success' })
}

export const createEditing = (visit: CalendarVisit) => ({
  openItemEditor(start: Date, end?: Date, extra: Partial<NewItemInitial> = {}): void {
    visit.openEditor({ start, end, kind: createKind.get(), ...extra })
  },

  /** Answers false when the form should stay as it is. */
  saveCalendarItem: (values: ItemValues, edited: EditEventInitial | null): Promise<boolean> =>
    edited ? saveEvent(visit, edited, values) : saveNew(visit, values),
})
export type Editing = ReturnType<typeof createEditing>
