import { addDays, startOfDay } from 'date-fns'
import { minuteMs } from '@/dates/milliseconds.ts'
import type { CalendarOccurrence } from '@/calendar/days/recurrence.ts'
import type { FocusSessionRow } from '@/calendar/calendarService.ts'
import { atMinutes, minutesOfDay, parseDateValue } from '@/dates/dates.ts'
import { workMinutes, type WorkHours } from '@/dates/workHours.ts'

type Span = { readonly start: Date; readonly end: Date }
/** Percent of the drawn hours. */
type Place = { readonly left: number; readonly width: number }

export type TimelineItem = Span &
  Place & {
    readonly id: string
    readonly kind: 'event' | 'task' | 'session'
    readonly title: string
    /** Of an event. */
    readonly color: string | null
    readonly past: boolean
  }
export type FreeStretch = Span & Place & { readonly minutes: number }
export type DayTimeline = {
  /** Minutes of the day, whole hours. */
  readonly from: number
  readonly to: number
  readonly hours: readonly { readonly m: number; readonly left: number }[]
  /** The earliest first. */
  readonly items: readonly TimelineItem[]
  readonly free: readonly FreeStretch[]
  /** Null while now lies outside the drawn hours. */
  readonly nowPct: number | null
}

type TitledSpan = Span & { readonly id: string; readonly title: string | null }
type TimelineFacts = WorkHours & {
  readonly now: Date
  /** Today's. */
  readonly events: readonly Pick<
    CalendarOccurrence,
    'id' | 'occKey' | 'title' | 'start' | 'end' | 'allDay' | 'color'
  >[]
  readonly taskBlocks: readonly TitledSpan[]
  readonly sessions: readonly TitledSpan[]
}

/** A session that was given up sooner is no work worth drawing. */
const shortestSession = 5
const wholeDay = 1440
const usualLength = 8 * 60
/** So far outside the working hours the time is still drawn. */
const nowReach = 120
const shortestFree = 30
const thinnest = 0.8

type Block = Pick<TimelineItem, 'id' | 'kind' | 'title' | 'color' | 'start' | 'end'>

const blocksOf = ({ events, taskBlocks, sessions }: TimelineFacts): readonly Block[] => [
  ...events
    .filter((event) => !event.allDay)
    .map(({ occKey, id, title, start, end, color }) => ({
      id: occKey || id,
      kind: 'event' as const,
      title: title || 'Event',
      start,
      end,
      color,
    })),
  ...taskBlocks.map(({ id, title, start, end }) => ({
    id: `t-${id}`,
    kind: 'task' as const,
    title: title ?? '',
    start,
    end,
    color: null,
  })),
  ...sessions.map(({ id, title, start, end }) => ({
    id: `s-${id}`,
    kind: 'session' as const,
    title: title || 'Focus',
    start,
    end,
    color: null,
  })),
]

type Range = readonly [from: number, to: number]

/** The gaps of at least half an hour between the busy ranges, which stand in order of their start. */
function gaps(busy: readonly Range[], from: number, limit: number): readonly Range[] {
  const free: Range[] = []
  let cursor = from
  for (const [start, end] of [...busy, [limit, limit] as const]) {
    free.push([cursor, Math.min(start, limit)])
    cursor = Math.max(cursor, end)
  }
  return free.filter(([start, end]) => end - start >= shortestFree)
}

/** Today's hours with what fills them. Focus that is done is drawn but takes no free time away. */
export function buildDayTimeline(facts: TimelineFacts): DayTimeline {
  const { now } = facts
  const midnight = startOfDay(now)
  const nextMidnight = addDays(midnight, 1)
  /** As the clock on the wall shows it, also on the days when the clocks change. */
  const minuteOf = (time: Date) =>
    time < midnight ? 0 : time >= nextMidnight ? wholeDay : minutesOfDay(time)

  const blocks = blocksOf(facts)
    .filter(({ start, end }) => end > midnight && start < nextMidnight)
    .toSorted((a, b) => a.start.getTime() - b.start.getTime())
  const minute = minutesOfDay(now)
  const { from: worksFrom, to: worksTo } = workMinutes(facts)

  let from = Math.min(worksFrom, ...blocks.map(({ start }) => minuteOf(start)))
  let to = Math.max(
    worksTo > worksFrom ? worksTo : worksFrom + usualLength,
    ...blocks.map(({ end }) => minuteOf(end)),
  )
  if (minute < from && from - minute <= nowReach) from = minute
  if (minute > to && minute - to <= nowReach) to = minute + 30
  from = Math.floor(from / 60) * 60
  to = Math.min(wholeDay, Math.ceil(to / 60) * 60)

  const span = Math.max(60, to - from)
  const percent = (at: number) => Math.min(100, Math.max(0, ((at - from) / span) * 100))
  const place = (start: number, end: number): Place => ({
    left: percent(start),
    width: Math.max(thinnest, percent(end) - percent(start)),
  })

  const busy = blocks
    .filter(({ kind }) => kind !== 'session')
    .map(({ start, end }): Range => [minuteOf(start), minuteOf(end)])
  const freeFrom = Math.max(from, worksFrom, Math.ceil(minute / 15) * 15)
  return {
    from,
    to,
    hours: Array.from({ length: Math.max(0, (to - from) / 60 + 1) }, (_, hour) => ({
      m: from + hour * 60,
      left: percent(from + hour * 60),
    })),
    items: blocks.map((block) => ({
      ...block,
      ...place(minuteOf(block.start), minuteOf(block.end)),
      past: block.end <= now,
    })),
    // The end of work as it was written: who works past midnight has no free time in the evening before.
    free: gaps(busy, freeFrom, Math.min(to, worksTo)).map(([start, end]) => ({
      start: atMinutes(midnight, start),
      end: atMinutes(midnight, end),
      minutes: end - start,
      ...place(start, end),
    })),
    nowPct: minute >= from && minute <= to ? percent(minute) : null,
  }
}

export const freeMinutesTotal = ({ free }: Pick<DayTimeline, 'free'>): number =>
  free.reduce((sum, { minutes }) => sum + minutes, 0)

/** The focus sessions as the timeline draws them; one that still runs has no end yet. */
export const sessionSpans = (rows: readonly FocusSessionRow[]): readonly TitledSpan[] =>
  rows.flatMap(({ id, task_title, start_at, end_at, duration_minutes }) => {
    const start = parseDateValue(start_at)
    if (!start) return []
    const end = parseDateValue(end_at) ?? new Date(start.getTime() + (duration_minutes ?? 0) * minuteMs)
    return end.getTime() - start.getTime() < shortestSession * minuteMs
      ? []
      : [{ id, title: task_title, start, end }]
  })
