/*
 * Builds rows for tests from defaults, which the given fields of an event override. Both builders
 * count on with one shared counter, so the number in an id depends on how many rows were built
 * before.
 */
import type { CalendarEvent, RestBlock } from '../calendarService.ts'

let count = 0

/** An event for tests. Its times may be local texts such as "2026-03-05T15:00". */
export function testEvent(fields: Partial<CalendarEvent> & { readonly start_at: string }): CalendarEvent {
  count += 1
  return {
    id: `event-${count}`,
    title: 'Standup',
    end_at: null,
    all_day: 0,
    place: null,
    color: 'violet',
    repeat: null,
    exdates: null,
    repeat_until: null,
    notes: null,
    created_at: null,
    updated_at: null,
    ...fields,
  }
}

export function testRest(start_at: string, end_at: string, all_day = 0): RestBlock {
  count += 1
  return { id: `rest-${count}`, start_at, end_at, all_day, label: 'Rest', created_at: null }
}
