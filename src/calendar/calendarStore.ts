import { createRowStore, type Draft, type RowStore } from '@/store/rowStore.ts'
import { calendarService, type CalendarEvent, type RestBlock } from './calendarService.ts'

export type CalendarRows = { readonly events: readonly CalendarEvent[]; readonly rest: readonly RestBlock[] }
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
