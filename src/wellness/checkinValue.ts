/*
 * Keeps the latest wellness answer in storage and turns it into the check-in of a given day.
 * Stored data is checked as it is read, and its day is compared when it is used.
 */
import { dayKey } from '@/dates/dates.ts'
import { isRecord } from '@/platform/pageStorage.ts'
import { storedValue } from '@/store/storedValue.ts'
import { energyLevels, stressLevels, type WellnessCheckin } from './page/checkIn.ts'

/**
 * An id that is not in the list becomes null, so one unknown level doesn't cost the other answer.
 */
const known = <T extends string>(levels: readonly { readonly id: T }[], id: unknown): T | null =>
  levels.find((level) => level.id === id)?.id ?? null

/** The last answer; also the Today page asks. */
export const checkinValue = storedValue<WellnessCheckin | null>({
  key: 'wellness_checkin',
  fallback: null,
  parse: (stored) =>
    isRecord(stored) && typeof stored.day === 'string'
      ? {
          day: stored.day,
          energy: known(energyLevels, stored.energy),
          stress: known(stressLevels, stored.stress),
        }
      : undefined,
  follows: true,
})

/**
 * An answer given on 2026-06-01 yields two nulls when asked for 2026-06-02, without being deleted.
 */
export const checkinOf = (stored: WellnessCheckin | null, day: string = dayKey()): WellnessCheckin =>
  stored?.day === day ? stored : { day, energy: null, stress: null }
