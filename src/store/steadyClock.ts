import { dayMs, hourMs } from '@/dates/milliseconds.ts'
import { isRecord } from '@/platform/pageStorage.ts'
import { storedValue } from './storedValue.ts'

/** Longer than most PCs are left alone, and shorter than the month by which a clock may be set wrong. */
const longestRest = 14 * dayMs

/** When this PC's clock was last looked at, and when it last stood far from there. */
const clock = storedValue({
  key: 'clock-seen',
  fallback: { seenAt: 0, jumpedAt: 0 },
  parse: (stored) =>
    isRecord(stored)
      ? { seenAt: Number(stored.seenAt) || 0, jumpedAt: Number(stored.jumpedAt) || 0 }
      : undefined,
})

/**
 * Whether this PC's clock may say what is old enough to be deleted for good. After weeks nobody can tell a long rest from
 * a clock that was set wrong: it must run on for a day first, in which somebody sees it and sets it right.
 */
export function isClockSteady(): boolean {
  const now = Date.now()
  const { seenAt, jumpedAt } = clock.get()
  const jumps = seenAt > 0 && Math.abs(now - seenAt) > longestRest
  if (jumps || Math.abs(now - seenAt) > hourMs) clock.set({ seenAt: now, jumpedAt: jumps ? now : jumpedAt })
  return !jumps && Math.abs(now - jumpedAt) >= dayMs
}
