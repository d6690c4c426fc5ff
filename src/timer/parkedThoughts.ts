import type { ParkedThought } from './timerTypes.ts'

export function parkThought(
  parked: readonly ParkedThought[],
  text: string | null | undefined,
  at: { readonly now: number; readonly newId: () => string },
): readonly ParkedThought[] {
  const kept = String(text ?? '').trim()
  if (!kept) return parked
  return [...parked, { id: at.newId(), text: kept, at: new Date(at.now).toISOString() }]
}

/** Puts a thought back where it was, unless it is still there. */
export function unparkUndone(
  parked: readonly ParkedThought[],
  thought: ParkedThought | null | undefined,
  index = parked.length,
): readonly ParkedThought[] {
  if (!thought || parked.some((entry) => entry.id === thought.id)) return parked
  return parked.toSpliced(Math.max(0, index), 0, thought)
}

/** Milliseconds since the epoch of the newest thought, 0 without one. */
export const lastParkedAt = (parked: readonly ParkedThought[]): number =>
  Date.parse(parked.at(-1)?.at ?? '') || 0
