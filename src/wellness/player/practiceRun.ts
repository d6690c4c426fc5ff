import type { Practice } from '../practices/practices.ts'

/** One countdown of a timed practice: a phase of a breath, or a step. */
export type TimedItem = {
  readonly s: number
  readonly text: string
  /** Steps have one. */
  readonly emoji?: string
  /** Breaths have these. */
  readonly scale?: number
  readonly cycle?: number
}

/** Empty for a practice that the user paces. */
export function timedItems(practice: Practice): readonly TimedItem[] {
  if (practice.type === 'steps') return practice.steps
  if (practice.type !== 'breath') return []
  return Array.from({ length: practice.cycles }, (_, index) =>
    practice.phases.map(({ label, s, scale }) => ({ text: label, s, scale, cycle: index + 1 })),
  ).flat()
}

/** `left` counts from the item's seconds down to 1. */
export type PracticeRun = { readonly index: number; readonly left: number; readonly isFinished: boolean }

export const startRun = (items: readonly TimedItem[]): PracticeRun => ({
  index: 0,
  left: items[0]?.s ?? 0,
  isFinished: false,
})

/** One second on. */
export function tickRun(items: readonly TimedItem[], run: PracticeRun): PracticeRun {
  if (run.isFinished) return run
  if (run.left > 1) return { ...run, left: run.left - 1 }
  const next = items[run.index + 1]
  return next
    ? { index: run.index + 1, left: next.s, isFinished: false }
    : { ...run, left: 0, isFinished: true }
}

/** Seconds of practice behind the user. */
export function elapsedSeconds(items: readonly TimedItem[], { index, left }: PracticeRun): number {
  const before = items.slice(0, index).reduce((sum, { s }) => sum + s, 0)
  return before + (items[index]?.s ?? 0) - left
}
