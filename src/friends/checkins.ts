import { addDays } from 'date-fns'
import { showedUp, type CheckinDays, type CheckinKind } from '@bridge/groveRules.ts'
import { countLabel, dayKey } from '@/dates/dates.ts'

const stripDays = 14

/** The two weeks that end today, oldest day first. */
export function checkinStrip(
  days: CheckinDays,
  now: Date = new Date(),
): readonly { readonly day: string; readonly date: Date; readonly kind: CheckinKind | undefined }[] {
  return Array.from({ length: stripDays }, (_, index) => {
    const date = addDays(now, index + 1 - stripDays)
    const day = dayKey(date)
    return { day, date, kind: days[day] }
  })
}

export const checkedInToday = (days: CheckinDays, today: string = dayKey()): boolean => showedUp(days[today])

export const togetherText = (count: number): string =>
  count <= 0
    ? 'No days together yet. The first one is the next time you both check in.'
    : `${countLabel(count, 'day')} together`
