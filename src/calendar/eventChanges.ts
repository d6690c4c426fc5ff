import { addDays, addMinutes, differenceInMinutes, format, startOfDay } from 'date-fns'
import { atMinutes, dayKey, formatTimeRange, minutesOfDay, parseDateValue } from '@/dates/dates.ts'
import { newId, readSyncedJson, writeSyncedJson } from '@/platform/index.ts'
import { removeWithUndo } from '@/store/takeBack.ts'
import { changeRows, showDay, succeeded, type CalendarDesk, type DeskNow } from './calendarDesk.ts'
import {
  changedEvent,
  withEvent,
  withoutEvent,
  withoutRest,
  withRest,
  type RowsDraft,
} from './calendarRows.ts'
import { midnightOf } from './calendarView.ts'
import { calendarService, exdateList, type CalendarEvent, type NewEvent } from './calendarService.ts'
import type { CalendarItem } from './days/dayModel.ts'
import { plannedMinutes } from './days/freeSlot.ts'
import type { EditorInitial, EditorKind, ItemValues, NewItemInitial } from './editor/ItemEditor.tsx'
import { endOfDueDay, type Planning } from './planning/planning.ts'
import { describeQuickAdd, parseQuickAdd } from './quickAdd/quickAddParser.ts'

export type QuickAddKind = 'event' | 'task'
type TimeFields = Pick<CalendarEvent, 'start_at' | 'end_at'>

const createKindKey = 'calendar_create_kind'
const createKind = (): EditorKind => {
  const stored = readSyncedJson(createKindKey, 'event')
  return stored === 'task' || stored === 'rest' ? stored : 'event'
}

/** Shown until the list is read again with the row as it was written. */
const eventDraft = (fields: NewEvent): CalendarEvent => ({
  id: newId(),
  end_at: null,
  place: null,
  repeat: null,
  notes: null,
  ...fields,
  all_day: fields.all_day ? 1 : 0,
  color: fields.color || 'violet',
  exdates: null,
  repeat_until: null,
  created_at: null,
  updated_at: null,
})

function addEvent(desk: CalendarDesk, fields: NewEvent, onRetry?: () => void): Promise<boolean> {
  return changeRows(desk, withEvent(eventDraft(fields)), () => calendarService.createEvent(fields), onRetry)
}

function addRest(
  desk: CalendarDesk,
  block: { readonly start: Date; readonly end: Date; readonly allDay: boolean; readonly label: string },
  onRetry?: () => void,
): Promise<boolean> {
  const fields = { start_at: block.start.toISOString(), end_at: block.end.toISOString(), label: block.label }
  const draft = { ...fields, id: newId(), all_day: block.allDay ? 1 : 0, created_at: null }
  return changeRows(
    desk,
    withRest(draft),
    () => calendarService.addRest({ ...fields, all_day: block.allDay }),
    onRetry,
  )
}

/** Everything that writes events and rest blocks. Every operation answers whether it was written. */
export function createEventChanges(now: DeskNow, { planTaskAt }: Planning) {
  /** Moves and resizes of this visit, the last one first to be taken back. */
  const takeBacks: (() => Promise<unknown>)[] = []

  async function setTimes(event: TimeFields & { readonly id: string }, fields: TimeFields): Promise<boolean> {
    const { start_at, end_at } = event
    const write = (times: TimeFields) =>
      changeRows(now(), changedEvent(event.id, times), () => calendarService.updateEvent(event.id, times))
    const takeBack = () => write({ start_at, end_at })
    takeBacks.push(takeBack)
    const written = await write(fields)
    if (!written) takeBacks.splice(takeBacks.indexOf(takeBack), 1)
    return written
  }

  /** Deletes at once; `restore` runs on Undo and tells its failure itself. */
  const remove = (
    message: string,
    draft: Parameters<typeof changeRows>[1],
    write: () => Promise<unknown>,
    undoDraft: Parameters<typeof changeRows>[1],
    undoWrite: () => Promise<unknown>,
  ): Promise<boolean> =>
    succeeded(
      removeWithUndo({
        message,
        remove: async () => {
          if (!(await changeRows(now(), draft, write))) throw new Error('Not removed.')
        },
        restore: () => now().rows.change(undoDraft, undoWrite),
      }),
    )

  async function removeRestWithUndo(ids: readonly string[], message: string): Promise<boolean> {
    const blocks = now()
      .rows.getState()
      .rest.filter(({ id }) => ids.includes(id))
    const captured = calendarService.captureRest(ids)
    return remove(
      message,
      withoutRest(ids),
      async () => {
        await captured
        await calendarService.deleteRest(...ids)
      },
      withRest(...blocks),
      async () => calendarService.restoreCaptured(await captured),
    )
  }

  /** The stored row: an occurrence carries the row's fields and more. */
  const rowOf = (event: CalendarEvent): CalendarEvent =>
    now()
      .rows.getState()
      .events.find(({ id }) => id === event.id) ?? event

  async function deleteEventWithUndo(event: CalendarEvent, message: string): Promise<boolean> {
    const captured = calendarService.captureEvent(event.id)
    return remove(
      message,
      withoutEvent(event.id),
      async () => {
        await captured
        await calendarService.deleteEvent(event.id)
      },
      withEvent(rowOf(event)),
      async () => calendarService.restoreCaptured(await captured),
    )
  }

  const dayText = (key: string) => format(midnightOf(key), 'EEE, MMM d')

  function skipOccurrenceWithUndo(event: CalendarEvent, day: string): Promise<boolean> {
    const withDays =
      (change: (days: readonly string[]) => readonly string[]): RowsDraft =>
      (rows) => {
        const row = rows.events.find(({ id }) => id === event.id)
        if (!row) return rows
        return changedEvent(event.id, { exdates: change(exdateList(row.exdates)).join(',') || null })(rows)
      }
    const others = (days: readonly string[]) => days.filter((key) => key !== day)
    return remove(
      `Removed ${dayText(day)} from "${event.title}".`,
      withDays((days) => [...others(days), day]),
      () => calendarService.skipOccurrence(event, day),
      withDays(others),
      () => calendarService.unskipOccurrence(event, day),
    )
  }

  function endSeriesWithUndo(event: CalendarEvent, day: string): Promise<boolean> {
    const repeat_until = rowOf(event).repeat_until || null
    return remove(
      `"${event.title}" now ends before ${dayText(day)}.`,
      changedEvent(event.id, { repeat_until: dayKey(addDays(midnightOf(day), -1)) }),
      () => calendarService.endSeriesBefore(event, day),
      changedEvent(event.id, { repeat_until }),
      () => calendarService.updateEvent(event.id, { repeat_until }),
    )
  }

  function openItemEditor(start: Date, end?: Date, extra: Partial<NewItemInitial> = {}): void {
    now().openEditor({ start, end, kind: createKind(), ...extra })
  }

  async function saveNew(desk: CalendarDesk, values: ItemValues, onRetry: () => void): Promise<boolean> {
    const { kind, title, start, end, allDay, minutes, place, color, repeat, notes } = values
    writeSyncedJson(createKindKey, kind)
    if (kind === 'rest') {
      const written = await addRest(desk, { start, end, allDay, label: title || 'Rest' }, onRetry)
      if (written) desk.showToast('Rest protected. Find a time will leave it free.', 'success')
      return written
    }
    if (kind === 'event') {
      const fields = {
        title,
        start_at: start.toISOString(),
        end_at: end.toISOString(),
        all_day: allDay,
        place,
        color,
        repeat: repeat || null,
        notes,
      }
      const written = await addEvent(desk, fields, onRetry)
      if (written) desk.showToast(`Added: ${title}`, 'success')
      return written
    }
    const written = await succeeded(
      desk.addTask({
        title,
        category: 'Inbox',
        priority: 1,
        planned_start: start.toISOString(),
        planned_minutes: minutes,
        estimated_minutes: minutes,
      }),
    )
    if (written) {
      const range = formatTimeRange(start, end)
      desk.showToast(`Task planned: ${format(start, 'EEE')} ${range} (in Tasks, Inbox)`, 'success')
    } else taskNotAdded(desk, onRetry)
    return written
  }

  function taskNotAdded(desk: CalendarDesk, onRetry?: () => void): void {
    desk.showToast(
      'Could not add the task. Try again.',
      'error',
      onRetry && { action: { label: 'Open again', onClick: onRetry } },
    )
  }

  return {
    openItemEditor,
    removeRestWithUndo,
    deleteEventWithUndo,
    skipOccurrenceWithUndo,
    endSeriesWithUndo,

    async moveCalendarItem(item: CalendarItem, start: Date): Promise<boolean> {
      if (item.kind === 'task') {
        const { planned_start, planned_minutes, due_at } = item.ref
        takeBacks.push(() => now().updateTask(item.ref.id, { planned_start, planned_minutes, due_at }))
        return planTaskAt(item.ref, start, plannedMinutes(item.ref))
      }
      if (item.kind !== 'event') return false
      const end = addMinutes(start, differenceInMinutes(item.end, item.start))
      return setTimes(item.ref, { start_at: start.toISOString(), end_at: end.toISOString() })
    },

    async resizeCalendarItem(item: CalendarItem, minutes: number): Promise<boolean> {
      if (minutes === differenceInMinutes(item.end, item.start)) return true
      if (item.kind === 'task') {
        const { planned_minutes } = item.ref
        takeBacks.push(() => now().updateTask(item.ref.id, { planned_minutes }))
        return succeeded(now().updateTask(item.ref.id, { planned_minutes: minutes }))
      }
      if (item.kind !== 'event') return false
      return setTimes(item.ref, {
        start_at: item.ref.start_at,
        end_at: addMinutes(item.start, minutes).toISOString(),
      })
    },

    /** Takes back the last move or resize that has not been taken back yet. */
    takeBackGesture: async (): Promise<boolean> => {
      const takeBack = takeBacks.pop()
      return takeBack ? succeeded(takeBack()) : false
    },

    async saveCalendarItem(initial: EditorInitial, values: ItemValues): Promise<boolean> {
      const desk = now()
      const onRetry = () => now().openEditor({ ...initial, unsaved: values })
      if (!initial.event) return saveNew(desk, values, onRetry)
      const { event } = initial
      const { title, minutes, allDay, place, color, repeat, notes } = values
      const first = parseDateValue(event.start_at)
      // The time of a series can change from any of its days; its first day stays.
      const start =
        event.repeat && first ? atMinutes(startOfDay(first), minutesOfDay(values.start)) : values.start
      const fields = {
        title,
        start_at: start.toISOString(),
        end_at: addMinutes(start, minutes).toISOString(),
        all_day: allDay ? 1 : 0,
        place,
        color,
        repeat: repeat || null,
        notes,
      }
      const written = await changeRows(
        desk,
        changedEvent(event.id, fields),
        () => calendarService.updateEvent(event.id, fields),
        onRetry,
      )
      if (written) desk.showToast('Event updated', 'success')
      return written
    },

    /** False when the text should stay in its field. */
    async quickAddCalendar(text: string, kind: QuickAddKind): Promise<boolean> {
      const desk = now()
      const result = parseQuickAdd(text.trim(), new Date())
      const { title, date, start, duration, repeat } = result
      if (!title) return false

      if (kind === 'task') {
        const written = await succeeded(
          desk.addTask({
            title,
            category: 'Inbox',
            priority: 1,
            planned_start: start?.toISOString() ?? null,
            planned_minutes: start ? (duration ?? 30) : null,
            estimated_minutes: duration ?? 0,
            due_at: date && !start ? endOfDueDay(date) : null,
          }),
        )
        if (!written) taskNotAdded(desk)
        else if (start) desk.showToast(`Task planned: ${describeQuickAdd(result)}`, 'success')
        else if (date)
          desk.showToast(`Task due ${format(date, 'EEE MMM d')}. Plan it from "To plan".`, 'success')
        else desk.showToast('Task added to "To plan".', 'success')
        if (written && start) showDay(desk, start)
        return written
      }

      if (!date) {
        const today = startOfDay(new Date())
        openItemEditor(atMinutes(today, 9 * 60), atMinutes(today, 10 * 60), { kind: 'event', title })
        return true
      }
      const from = start ?? startOfDay(date)
      const end = start ? addMinutes(start, duration ?? 60) : atMinutes(from, 23 * 60 + 59)
      const adding = addEvent(desk, {
        title,
        start_at: from.toISOString(),
        end_at: end.toISOString(),
        all_day: !start,
        repeat,
      })
      showDay(desk, from)
      const written = await adding
      if (written) desk.showToast(`Event added: ${title} · ${describeQuickAdd(result)}`, 'success')
      return written
    },

    async toggleRestDay(day: Date, restDayIds: readonly string[]): Promise<boolean> {
      const name = format(day, 'EEEE')
      if (restDayIds.length > 0) return removeRestWithUndo(restDayIds, `${name} is a normal day again.`)
      const start = startOfDay(day)
      const desk = now()
      const written = await addRest(desk, { start, end: addDays(start, 1), allDay: true, label: 'Rest day' })
      if (written) desk.showToast(`${name} is a rest day. Nothing will be suggested there.`, 'success')
      return written
    },

    async deleteEventWithRepeatChoice(event: CalendarEvent, occurrence?: Date): Promise<void> {
      if (!event.repeat) return void (await deleteEventWithUndo(event, 'Event deleted.'))
      const firstStart = parseDateValue(event.start_at) ?? new Date()
      const day = dayKey(occurrence ?? firstStart)
      const all = await now().confirm({
        title: `Delete “${event.title}”?`,
        body: 'This event repeats. Choose what to remove.',
        tone: 'danger',
        confirmLabel: 'All events',
        cancelLabel: 'Keep it',
        alternatives: [
          { label: 'This event', onSelect: () => void skipOccurrenceWithUndo(event, day) },
          day > dayKey(firstStart) && {
            label: 'This and following',
            onSelect: () => void endSeriesWithUndo(event, day),
          },
        ],
      })
      if (all) await deleteEventWithUndo(event, 'All events in the series deleted.')
    },
  }
}
export type EventChanges = ReturnType<typeof createEventChanges>
