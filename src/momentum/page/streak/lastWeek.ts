import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { weekdayShortNames } from '@/habits/habit.ts'
import { subDays } from 'date-fns'

/** What a day of the strip says, in a tooltip and read aloud. */
export const dayWords = {
  showed: { hint: 'showed up', aloud: 'showed up' },
  iced: { hint: 'covered by a freeze', aloud: 'freeze' },
  open: { hint: 'not yet today', aloud: 'not yet' },
  missed: { hint: 'no activity', aloud: 'missed' },
} as const

export type StripDay = {
  readonly key: string
  readonly weekday: string
  readonly state: keyof typeof dayWords
  readonly isToday: boolean
}

/** Today and the six days before it, oldest first. */
export function lastWeek(
  activeDays: readonly string[],
  frozenDays: readonly string[],
  today: string,
): readonly StripDay[] {
  return [6, 5, 4, 3, 2, 1, 0].map((back) => {
    const date = subDays(dayOfKey(today)!, back)
    const key = dayKey(date)
    const isToday = back === 0
    const missed = isToday ? 'open' : 'missed'
    const state = activeDays.includes(key) ? 'showed' : frozenDays.includes(key) ? 'iced' : missed
    return { key, weekday: weekdayShortNames[date.getDay()]!, state, isToday }
  })
}
