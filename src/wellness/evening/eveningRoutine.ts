import type { DayPhase } from '@/dates/dayPhase.ts'
import { dayAfter, livedDay } from '@/dates/livedDay.ts'
import { isRecord } from '@/platform/pageStorage.ts'

/** One evening. The next morning reads from it what was planned. */
export type EveningRoutineState = {
  readonly day: string
  /** The day of the plan; null before there is one. */
  readonly forDay: string | null
  /** The tasks that carry the plan, in the order of its lines. */
  readonly taskIds: readonly string[]
  readonly titles: readonly string[]
  readonly reviewed: boolean
  readonly breathed: boolean
  readonly doneAt: string | null
}

/** Lines for tomorrow that are not saved yet. */
export type EveningDraft = {
  readonly evening: string
  readonly lines: readonly string[]
  /** The tasks that carry them already, also from a try that broke off. */
  readonly taskIds: readonly string[]
}

export const eveningPickLimit = 3

export const eveningRoutine = (day: string, forDay: string | null = null): EveningRoutineState => ({
  day,
  forDay,
  taskIds: [],
  titles: [],
  reviewed: false,
  breathed: false,
  doneAt: null,
})

const texts = (value: unknown): readonly string[] =>
  Array.isArray(value) ? value.filter((entry) => typeof entry === 'string') : []

/** Undefined for anything that does not name its evening. */
export function readEveningRoutine(stored: unknown): EveningRoutineState | undefined {
  if (!isRecord(stored) || typeof stored.day !== 'string') return undefined
  return {
    day: stored.day,
    forDay: typeof stored.forDay === 'string' ? stored.forDay : null,
    taskIds: texts(stored.taskIds),
    titles: texts(stored.titles),
    reviewed: stored.reviewed === true,
    breathed: stored.breathed === true,
    doneAt: typeof stored.doneAt === 'string' ? stored.doneAt : null,
  }
}

export const readEveningDraft = (stored: unknown): EveningDraft | undefined =>
  isRecord(stored) && typeof stored.evening === 'string'
    ? {
        evening: stored.evening,
        lines: eveningPickSlots(texts(stored.lines)),
        taskIds: texts(stored.taskIds),
      }
    : undefined

/** What was written down waits for its writer until the next evening begins. */
export function waitingDraft(draft: EveningDraft | null, now: Date, phase: DayPhase): EveningDraft | null {
  if (!draft || cleanEveningPicks(draft.lines).length === 0) return null
  const today = livedDay(now)
  const isWaiting = draft.evening === today || (phase !== 'evening' && dayAfter(draft.evening) === today)
  return isWaiting ? draft : null
}

/** The evening that a routine begun on `begun` is for: who sat up with it, or left it open, ends it in the morning. */
export function eveningAtHand(begun: string, now: Date, phase: DayPhase): string {
  const today = livedDay(now)
  return phase === 'morning' && dayAfter(begun) === today ? begun : today
}

/** Each evening begins afresh. */
export const eveningRoutineFor = (
  stored: EveningRoutineState | null | undefined,
  day: string,
): EveningRoutineState => (stored?.day === day ? stored : eveningRoutine(day))

/** What is worth planning of what was typed. */
export const cleanEveningPicks = (lines: readonly string[]): string[] =>
  lines
    .map((line) => line.trim())
    .filter(Boolean)
    .slice(0, eveningPickLimit)

/** One text for each line of the form. */
export const eveningPickSlots = (titles: readonly string[]): string[] =>
  Array.from({ length: eveningPickLimit }, (_, slot) => titles[slot] ?? '')

/** Last night's plan for today. */
export const picksForToday = (
  stored: EveningRoutineState | null | undefined,
  today: string,
): readonly string[] => (stored?.forDay === today ? stored.taskIds : [])

export function eveningRoutineProgress({
  taskIds,
  reviewed,
  breathed,
}: Pick<EveningRoutineState, 'taskIds' | 'reviewed' | 'breathed'>): number {
  return [taskIds.length > 0, reviewed, breathed].filter(Boolean).length
}
