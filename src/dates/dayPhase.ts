import { dayMinutes, minutesOfDay } from './dates.ts'
import { nightEnds } from './livedDay.ts'
import { clockTextMinutes, workMinutes } from './workHours.ts'

export type DayPhase = 'morning' | 'day' | 'evening'

const noon = 12 * 60
const earliestEvening = 18 * 60

type WindDown = { readonly enabled?: boolean; readonly bedtime?: string; readonly leadMin?: number }

/** The evening begins with the end of work, never before 18:00, or with an earlier wind-down of the same afternoon. */
export function dayPhase({
  now = new Date(),
  workEnd,
  windDown,
}: {
  readonly now?: Date
  readonly workEnd?: string | undefined
  readonly windDown?: WindDown | null | undefined
} = {}): DayPhase {
  const minute = minutesOfDay(now)
  if (minute < nightEnds) return 'evening'
  if (minute < noon) return 'morning'
  return minute >= eveningStart(workEnd, windDown) ? 'evening' : 'day'
}

function eveningStart(workEnd: string | undefined, windDown: WindDown | null | undefined): number {
  const afterWork = Math.max(earliestEvening, workMinutes({ workEnd }).to)
  if (!windDown?.enabled) return afterWork
  const bedtime = clockTextMinutes(windDown.bedtime, 23 * 60)
  const start = (bedtime - (Number(windDown.leadMin) || 45) + dayMinutes) % dayMinutes
  return start >= noon ? Math.min(afterWork, start) : afterWork
}
