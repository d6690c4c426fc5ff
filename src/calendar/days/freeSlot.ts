import { addDays, startOfDay } from 'date-fns'
import { atMinutes, minutesOfDay, parseDateValue } from '@/dates/dates.ts'
import type { Task } from '@/tasks/task.ts'
import { defaultPlanMinutes, slotMinutes } from '@/dates/planOptions.ts'
import { workMinutes, type WorkHours } from '@/dates/workHours.ts'
import type { RestBlock } from '../calendarService.ts'

export type Interval = { readonly start: Date; readonly end: Date }
/** Minutes after a day's midnight, 0 to 1440, as a clock on the wall shows them. */
type MinuteRange = { readonly from: number; readonly to: number }
export type DayRest = RestBlock & MinuteRange
export type DayLoad = {
  readonly planned: number
  readonly available: number
  readonly over: boolean
  /** 2 when something is planned and nothing is available. */
  readonly ratio: number
}

const wholeDay: MinuteRange = { from: 0, to: 1440 }
const positive = (value: number | null | undefined) => (typeof value === 'number' && value > 0 ? value : 0)

export const plannedMinutes = (task: Pick<Task, 'planned_minutes' | 'estimated_minutes'>): number =>
  positive(task.planned_minutes) || positive(task.estimated_minutes) || defaultPlanMinutes

export function plannedInterval(
  task: Pick<Task, 'planned_start' | 'planned_minutes' | 'estimated_minutes'>,
): Interval | null {
  const start = parseDateValue(task.planned_start)
  return start && { start, end: new Date(start.getTime() + plannedMinutes(task) * 60_000) }
}

/** The part of an interval that falls on the day, or null. */
function partOnDay({ start, end }: Interval, midnight: Date, nextMidnight: Date): MinuteRange | null {
  if (start >= nextMidnight || (start < midnight && end <= midnight)) return null
  return {
    from: start < midnight ? 0 : minutesOfDay(start),
    to: end >= nextMidnight ? 1440 : minutesOfDay(end),
  }
}

export function restMinutesOfDay(rest: readonly RestBlock[], day: Date): DayRest[] {
  const midnight = startOfDay(day)
  const nextMidnight = addDays(midnight, 1)
  return rest.flatMap((block) => {
    const start = parseDateValue(block.start_at)
    const end = parseDateValue(block.end_at)
    const part = start && end && partOnDay({ start, end }, midnight, nextMidnight)
    return part ? [{ ...block, ...(block.all_day ? wholeDay : part) }] : []
  })
}

const overlap = (range: MinuteRange, from: number, to: number) =>
  Math.max(0, Math.min(range.to, to) - Math.max(range.from, from))

/** How full the working hours of a day are. Items that overlap count each. */
export function dayLoad({
  day,
  busy,
  rest,
  ...work
}: WorkHours & {
  readonly day: Date
  readonly busy: readonly Interval[]
  readonly rest: readonly RestBlock[]
}): DayLoad {
  const { from, to } = workMinutes(work)
  const midnight = startOfDay(day)
  const nextMidnight = addDays(midnight, 1)
  const resting = restMinutesOfDay(rest, day).reduce((sum, range) => sum + overlap(range, from, to), 0)
  const available = Math.max(0, to - from - resting)
  const planned = busy.reduce((sum, item) => {
    const part = partOnDay(item, midnight, nextMidnight)
    return part ? sum + overlap(part, from, to) : sum
  }, 0)
  return {
    planned,
    available,
    over: planned > available,
    ratio: available > 0 ? planned / available : planned > 0 ? 2 : 0,
  }
}

const upToSlot = (minutes: number) => Math.ceil(minutes / slotMinutes) * slotMinutes

type FreeSlotRequest = WorkHours & {
  readonly minutes?: number
  readonly busy: readonly Interval[]
  readonly rest: readonly RestBlock[]
  readonly from?: Date
  readonly days?: number
}

/** The first time inside the working hours that nothing and no rest takes, or null. */
export function findFreeSlot({
  minutes,
  busy,
  rest,
  from = new Date(),
  days = 14,
  ...work
}: FreeSlotRequest): Interval | null {
  const length = Math.max(slotMinutes, minutes || defaultPlanMinutes)
  const { from: opens, to: closes } = workMinutes(work)

  for (let index = 0; index < days; index++) {
    const day = addDays(startOfDay(from), index)
    const nextMidnight = addDays(day, 1)
    const blocked: MinuteRange[] = [
      ...restMinutesOfDay(rest, day),
      ...busy.flatMap((item) => partOnDay(item, day, nextMidnight) ?? []),
    ].sort((a, b) => a.from - b.from)

    let candidate = index === 0 ? Math.max(opens, upToSlot(minutesOfDay(from))) : opens
    for (const range of blocked) {
      if (range.to <= candidate) continue
      if (range.from - candidate >= length || candidate >= closes) break
      candidate = Math.max(candidate, upToSlot(range.to))
    }
    if (candidate + length <= closes) {
      return { start: atMinutes(day, candidate), end: atMinutes(day, candidate + length) }
    }
  }
  return null
}
