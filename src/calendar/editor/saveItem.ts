import { addMinutes, format, startOfDay } from 'date-fns'
import { atMinutes, formatTimeRange, minutesOfDay, parseDateValue } from '@/dates/dates.ts'
import { oneOf } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import type { NewTask } from '@/tasks/task.ts'
import { succeeds } from '@/store/succeeds.ts'
import type { CalendarVisit } from '../calendarVisit.ts'
import { addEvent, addRest, updateEvent } from '../calendarWrites.ts'
import type { EditorInitial, EditorKind, ItemValues, NewItemInitial } from './itemForm.ts'

/** The kind made last. */
const createKind = storedValue<EditorKind>({
  key: 'calendar_create_kind',
  fallback: 'event',
  parse: oneOf('event', 'task', 'rest'),
  plainText: true,
  follows: true,
})

/** A task of no list. Says itself when it could not be written. */
export async function addInboxTask(
  visit: CalendarVisit,
  fields: Omit<NewTask, 'category' | 'priority'>,
  onRetry?: () => void,
): Promise<boolean> {
  const written = await succeeds(visit.addTask({ ...fields, category: 'Inbox', priority: 1 }))
  if (!written)
    visit.showToast(
      'Could not add the task. Try again.',
      'error',
      onRetry && { action: { label: 'Open again', onClick: onRetry } },
    )
  return written
}

async function saveNew(visit: CalendarVisit, values: ItemValues, onRetry: () => void): Promise<boolean> {
  const { kind, title, start, end, allDay, minutes, place, color, repeat, notes } = values
  const times = { start_at: start.toISOString(), end_at: end.toISOString(), all_day: allDay }
  createKind.set(kind)
  let message: string
  let adding: Promise<boolean>
  if (kind === 'rest') {
    message = 'Rest protected. Find a time will leave it free.'
    adding = addRest(visit, { ...times, label: title || 'Rest' }, onRetry)
  } else if (kind === 'event') {
    message = `Added: ${title}`
    adding = addEvent(visit, { ...times, title, place, color, repeat: repeat || null, notes }, onRetry)
  } else {
    message = `Task planned: ${format(start, 'EEE')} ${formatTimeRange(start, end)} (in Tasks, Inbox)`
    const plan = { planned_start: times.start_at, planned_minutes: minutes, estimated_minutes: minutes }
    adding = addInboxTask(visit, { title, ...plan }, onRetry)
  }
  if (!allDay) visit.showTime(start)
  const written = await adding
  if (written) visit.showToast(message, 'success')
  return written
}

function saveEvent(
  visit: CalendarVisit,
  event: NonNullable<EditorInitial['event']>,
  { title, start: chosen, minutes, allDay, place, color, repeat, notes }: ItemValues,
  onRetry: () => void,
): Promise<boolean> {
  const first = parseDateValue(event.start_at)
  // The time of a series can change from any of its days; its first day stays.
  const start = event.repeat && repeat && first ? atMinutes(startOfDay(first), minutesOfDay(chosen)) : chosen
  return updateEvent(
    visit,
    event,
    {
      title,
      start_at: start.toISOString(),
      end_at: addMinutes(start, minutes).toISOString(),
      all_day: allDay ? 1 : 0,
      place,
      color,
      repeat: repeat || null,
      // Skipped days and a last day belong to a series.
      ...(!repeat && { exdates: null, repeat_until: null }),
      notes,
    },
    { onRetry, message: 'Event updated', type: 'success' },
  )
}

export const createEditing = (visit: CalendarVisit) => ({
  openItemEditor(start: Date, end?: Date, extra: Partial<NewItemInitial> = {}): void {
    visit.openEditor({ start, end, kind: createKind.get(), ...extra })
  },

  saveCalendarItem(initial: EditorInitial, values: ItemValues): Promise<boolean> {
    const onRetry = () => visit.openEditor({ ...initial, unsaved: values })
    return initial.event ? saveEvent(visit, initial.event, values, onRetry) : saveNew(visit, values, onRetry)
  },
})
export type Editing = ReturnType<typeof createEditing>
