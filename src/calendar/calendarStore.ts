import { createRowStore, type Draft, type RowStore } from '@/store/rowStore.ts'
import { calendarService, type CalendarEvent, type RestBlock } from './calendarService.ts'

type CalendarRows = { readonly events: readonly CalendarEvent[]; readonly rest: readonly RestBlock[] }
export type CalendarStore = RowStore<CalendarRows>
export type CalendarDraft = Draft<CalendarRows>

export const createCalendarStore = (): CalendarStore =>
  createRowStore<CalendarRows>({
    tables: ['events', 'rest_blocks'],
    async read() {
      const [events, rest] = await Promise.all([calendarService.getEvents(), calendarService.getRest()])
      return { events, rest }
    },
    empty: { events: [], rest: [] },
  })

/** The user's events and rest blocks, one list for the whole window. */
export const calendarStore = createCalendarStore()

export const changedEvent =
  (id: string, change: (event: CalendarEvent) => Partial<CalendarEvent>): CalendarDraft =>
  ({ events, rest }) => ({
    events: events.map((event) => (event.id === id ? { ...event, ...change(event) } : event)),
    rest,
  })

export const without =
  (...ids: readonly string[]): CalendarDraft =>
  ({ events, rest }) => ({
    events: events.filter(({ id }) => !ids.includes(id)),
    rest: rest.filter(({ id }) => !ids.includes(id)),
  })

export const withRows =
  ({ events = [], rest = [] }: Partial<CalendarRows>): CalendarDraft =>
  (rows) => {
    const others = without(...[...events, ...rest].map(({ id }) => id))(rows)
    return { events: [...others.events, ...events], rest: [...others.rest, ...rest] }
  }
