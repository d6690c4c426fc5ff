import type { MilestoneSummary } from '@/goals/goal.ts'
import { goalService } from '@/goals/goalService.ts'
import { keepSame } from '@/platform/keepSame.ts'
import {
  calendarService,
  type CalendarEvent,
  type CalendarStep,
  type OpenStep,
  type RestBlock,
} from './calendarService.ts'

type CalendarRows = {
  readonly events: readonly CalendarEvent[]
  readonly rest: readonly RestBlock[]
  readonly milestones: readonly MilestoneSummary[]
  readonly datedSteps: readonly CalendarStep[]
  /** Steps that can still be planned. */
  readonly openSteps: readonly OpenStep[]
}

/** How a change looks before it is on disk. It may run again over rows that already have it. */
export type RowsDraft = (rows: CalendarRows) => CalendarRows

export type CalendarRowsStore = {
  readonly getState: () => CalendarRows
  readonly subscribe: (listener: () => void) => () => void
  /** Never rejects: a failed read leaves the rows as they were. */
  readonly reload: () => Promise<void>
  /** Shows the draft at once, then writes. Rejects when the write fails, with the draft taken back. */
  readonly change: (draft: RowsDraft, write: () => Promise<unknown>) => Promise<void>
}

export const changedEvent =
  (id: string, fields: Partial<CalendarEvent>): RowsDraft =>
  (rows) => ({
    ...rows,
    events: rows.events.map((event) => (event.id === id ? { ...event, ...fields } : event)),
  })
export const withEvent =
  (event: CalendarEvent): RowsDraft =>
  (rows) => ({ ...rows, events: [...rows.events.filter(({ id }) => id !== event.id), event] })
export const withoutEvent =
  (id: string): RowsDraft =>
  (rows) => ({ ...rows, events: rows.events.filter((event) => event.id !== id) })
export const withRest =
  (...blocks: readonly RestBlock[]): RowsDraft =>
  (rows) => ({ ...withoutRest(blocks.map(({ id }) => id))(rows), rest: [...rows.rest, ...blocks] })
export const withoutRest =
  (ids: readonly string[]): RowsDraft =>
  (rows) => ({ ...rows, rest: rows.rest.filter((block) => !ids.includes(block.id)) })

async function readRows(): Promise<CalendarRows> {
  const [events, rest, milestones, datedSteps, openSteps] = await Promise.all([
    calendarService.getEvents(),
    calendarService.getRest(),
    goalService.getAllPhases(),
    calendarService.getDatedSteps(),
    calendarService.getOpenSteps(),
  ])
  return { events, rest, milestones, datedSteps, openSteps }
}

/** A reload that brings nothing new redraws nothing. */
function keepSameRows(before: CalendarRows, read: CalendarRows): CalendarRows {
  return {
    events: keepSame(before.events, read.events),
    rest: keepSame(before.rest, read.rest),
    milestones: keepSame(before.milestones, read.milestones),
    datedSteps: keepSame(before.datedSteps, read.datedSteps),
    openSteps: keepSame(before.openSteps, read.openSteps),
  }
}

export function createCalendarRows(): CalendarRowsStore {
  const listeners = new Set<() => void>()
  /** The rows as they are on disk; `state` is these with the drafts laid over them. */
  let saved: CalendarRows = { events: [], rest: [], milestones: [], datedSteps: [], openSteps: [] }
  let state = saved
  let drafts: readonly RowsDraft[] = []
  /** Counts finished writes: rows that were read before one of them are out of date. */
  let writes = 0
  let reading: Promise<void> | null = null
  let again = false

  function publish(): void {
    const next = drafts.reduce((rows, draft) => draft(rows), saved)
    const lists = Object.keys(next) as (keyof CalendarRows)[]
    if (lists.every((list) => next[list] === state[list])) return
    state = next
    for (const listener of listeners) listener()
  }

  async function read(): Promise<void> {
    try {
      do {
        again = false
        const seen = writes
        const rows = await readRows()
        if (seen !== writes) again = true
        else {
          saved = keepSameRows(saved, rows)
          publish()
        }
      } while (again)
    } catch (error) {
      console.warn('Calendar not reloaded:', error)
    }
  }

  function reload(): Promise<void> {
    if (reading) again = true
    reading ??= read().finally(() => {
      reading = null
    })
    return reading
  }

  return {
    getState: () => state,
    subscribe(listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    reload,
    async change(draft, write) {
      drafts = [...drafts, draft]
      publish()
      try {
        await write()
        writes += 1
        saved = draft(saved)
      } finally {
        drafts = drafts.filter((entry) => entry !== draft)
        publish()
      }
      await reload()
    },
  }
}

/** Outlives the page, so that coming back shows the calendar at once while it is read anew. */
export const calendarRows = createCalendarRows()
