/*
 * Removes events, single days of a series and rest blocks, each as a change to the local rows
 * paired with a call to the service. Whole rows go through `removeFromCalendar`, which also gets a
 * way to capture them; changes within a series go through `changeCalendar` with a forward and a
 * reverse step. Deleting a repeating event first works out where the chosen day lies in the
 * series, then asks. The promises answer whether something was changed.
 */
import { addDays, format, startOfDay } from 'date-fns'
import { dayKey, dayOfKey, parseDateValue } from '@/dates/dates.ts'
import { withFields, withoutRows } from '@/store/drafts.ts'
import type { CalendarVisit } from '../calendarVisit.ts'
import { calendarService, dayBefore, exdateList, type CalendarEvent } from '../calendarService.ts'
import type { CalendarDraft } from '../calendarStore.ts'
import { addRest, changeCalendar, removeFromCalendar } from '../calendarWrites.ts'
import { expandOccurrences } from '../days/recurrence.ts'

/** The days on which a series is shown, from its start up to and with the last one that is asked for. */
const shownDays = (event: CalendarEvent, lastDay: string): string[] =>
  expandOccurrences([event], new Date(0), addDays(dayOfKey(lastDay)!, 1)).map(({ start }) => dayKey(start))

const dayText = (key: string) => format(dayOfKey(key)!, 'EEE, MMM d')

/** Takes events and rest off the calendar, with Undo. */
export function createRemovals(visit: CalendarVisit) {
  // Takes several ids because one day can hold more than one all-day block, and all of them must
  // go for it to be normal again.
  const removeRestWithUndo = (ids: readonly string[], message: string): Promise<boolean> =>
    removeFromCalendar(visit, {
      draft: withoutRows('rest', ids),
      capture: () => calendarService.captureRest(ids),
      remove: () => calendarService.deleteRest(...ids),
      message,
    })

  const deleteEventWithUndo = ({ id }: CalendarEvent, message: string): Promise<boolean> =>
    removeFromCalendar(visit, {
      draft: withoutRows('events', [id]),
      capture: () => calendarService.captureEvent(id),
      remove: () => calendarService.deleteEvent(id),
      message,
    })

  /** Undo gives back this one day: others may have been skipped since. */
  function skipOccurrenceWithUndo(event: CalendarEvent, day: string): Promise<boolean> {
    // Builds both directions from the rows present when the draft is applied, not from `event`.
    // With A and B skipped and `day` = B, `withDays(B)` gives "A,B" without a duplicate and
    // `withDays()` gives "A". When no day is left the field becomes null.
    const withDays =
      (...added: readonly string[]): CalendarDraft =>
      (rows) => {
        const skipped = exdateList(rows.events.find(({ id }) => id === event.id)?.exdates)
        const exdates = [...skipped.filter((key) => key !== day), ...added].join(',') || null
        return withFields('events', [event.id], { exdates })(rows)
      }
    return changeCalendar(
      visit,
      [withDays(day), () => calendarService.skipOccurrence(event, day)],
      () => [withDays(), () => calendarService.unskipOccurrence(event, day)],
      { message: `Removed ${dayText(day)} from "${event.title}".` },
    )
  }

  const endSeriesWithUndo = (event: CalendarEvent, day: string): Promise<boolean> => {
    const endingOn = (repeat_until: string | null) => withFields('events', [event.id], { repeat_until })
    // Starts as the end known to the caller and is replaced by the saved one when the write runs.
    // The undo step is a function so that it reads this variable afterwards.
    let before = event.repeat_until
    return changeCalendar(
      visit,
      [
        endingOn(dayBefore(day)),
        (saved) => {
          // Must be read before the service call, which moves the end of the series.
          before = (saved.events.find(({ id }) => id === event.id) ?? event).repeat_until
          return calendarService.endSeriesBefore(event, day)
        },
      ],
      () => [endingOn(before), () => calendarService.updateEvent(event.id, { repeat_until: before })],
      { message: `"${event.title}" now ends before ${dayText(day)}.` },
    )
  }

  return {
    removeRestWithUndo,

    async toggleRestDay(day: Date, restDayIds: readonly string[]): Promise<boolean> {
      const name = format(day, 'EEEE')
      if (restDayIds.length > 0) return removeRestWithUndo(restDayIds, `${name} is a normal day again.`)
      // The block runs from midnight to the next midnight by calendar days, so it also fits a day
      // on which the clocks change.
      const start = startOfDay(day)
      const written = await addRest(visit, {
        start_at: start.toISOString(),
        end_at: addDays(start, 1).toISOString(),
        all_day: true,
        label: 'Rest day',
      })
      if (written) visit.showToast(`${name} is a rest day. Nothing will be suggested there.`, 'success')
      return written
    },

    skipOccurrenceWithUndo,

    /** Answers whether anything was deleted. */
    async deleteEventWithRepeatChoice(event: CalendarEvent, occurrence?: Date): Promise<boolean> {
      if (!event.repeat) return deleteEventWithUndo(event, 'Event deleted.')
      // Falls back from the clicked occurrence to the event's own start, then to today.
      const day = dayKey(occurrence ?? parseDateValue(event.start_at) ?? new Date())
      // An occurrence has a start of its own, which would stand for all of them.
      const series = visit.calendar.rows().events.find(({ id }) => id === event.id) ?? event
      const end = series.repeat_until
      // Day keys are compared as text. If a series still shows days 1, 8 and 15, then 8 is not
      // first, because 1 comes before it. If 1 and 8 have been skipped, 15 is.
      const isFirst = shownDays(series, day).every((shown) => shown >= day)
      // A series without an end has no last day.
      const isLast = end !== null && end !== '' && shownDays(series, end).every((shown) => shown <= day)
      // A series must keep a day on which it can be seen and deleted.
      if (isFirst && isLast) return deleteEventWithUndo(event, 'Event deleted.')
      // Filled in when one of the alternatives is chosen. `confirm` itself answers true only for
      // "All events", so keeping the event leaves this undefined and the result is false.
      let part: Promise<boolean> | undefined
      const all = await visit.confirm({
        title: `Delete “${event.title}”?`,
        body: 'This event repeats. Choose what to remove.',
        tone: 'danger',
        equalAnswers: true,
        confirmLabel: 'All events',
        cancelLabel: 'Keep it',
        alternatives: [
          { label: 'This event', onSelect: () => (part = skipOccurrenceWithUndo(event, day)) },
          !isFirst && {
            label: 'This and following',
            // Not offered on the first shown day, where ending the series before it would leave
            // nothing to see.
            onSelect: () => (part = endSeriesWithUndo(event, day)),
          },
        ],
      })
      return all ? deleteEventWithUndo(event, 'All events in the series deleted.') : (part ?? false)
    },
  }
}
export type Removals = ReturnType<typeof createRemovals>
