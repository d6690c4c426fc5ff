import { addDays } from 'date-fns'
import { countLabel, dayKey } from '@/dates/dates.ts'

/** What friends see of a check-in. */
export type CheckinKind = 'done' | 'more' | 'rest'
export type CheckinDays = Readonly<Record<string, CheckinKind>>

const stripDays = 14
const minuteMs = 60_000
const hourMs = 60 * minuteMs
const dayMs = 24 * hourMs

export const localDay = (date: Date = new Date()): string => dayKey(date)

export const checkinKind = (logKind: string | null | undefined): CheckinKind =>
  logKind === 'more' ? 'more' : logKind === 'skip' ? 'rest' : 'done'

const showedUp = (kind: CheckinKind | undefined): boolean => kind === 'done' || kind === 'more'

/** The two weeks that end today, oldest day first. */
export function checkinStrip(
  days: CheckinDays,
  now: Date = new Date(),
): readonly { readonly day: string; readonly date: Date; readonly kind: CheckinKind | undefined }[] {
  return Array.from({ length: stripDays }, (_, index) => {
    const date = addDays(now, index + 1 - stripDays)
    const day = localDay(date)
    return { day, date, kind: days[day] }
  })
}

export const checkedInToday = (days: CheckinDays, today: string = localDay()): boolean =>
  showedUp(days[today])

/** Days on which I and at least one partner showed up; a count that was reached once is never taken back. */
export function togetherDays(mine: CheckinDays, partners: readonly CheckinDays[], before = 0): number {
  const shared = Object.keys(mine).filter(
    (day) => showedUp(mine[day]) && partners.some((days) => showedUp(days[day])),
  )
  return Math.max(before, shared.length)
}

export const togetherText = (count: number): string =>
  count <= 0
    ? 'No days together yet. The first one is the next time you both check in.'
    : `${countLabel(count, 'day')} together`

export function groveTimeAgo(iso: string | null | undefined, now: Date = new Date()): string {
  const time = Date.parse(iso ?? '')
  if (Number.isNaN(time)) return ''
  const ago = now.getTime() - time
  if (ago < minuteMs) return 'just now'
  if (ago < hourMs) return `${Math.floor(ago / minuteMs)} min ago`
  if (ago < dayMs) return `${Math.round(ago / hourMs)} h ago`
  return `${Math.round(ago / dayMs)} d ago`
}
