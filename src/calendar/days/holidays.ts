import { addDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'

/** Easter Sunday of the Gregorian calendar. */
function easterOf(year: number): Date {
  const century = Math.floor(year / 100)
  const moonYear = year % 19
  const correction = century - Math.floor(century / 4) - Math.floor((8 * century + 13) / 25)
  const epact = (correction + 19 * moonYear + 15) % 30
  const fullMoon = epact - (epact > 28 || (epact === 28 && moonYear > 10) ? 1 : 0)
  const weekdayOfMoon = (year + Math.floor(year / 4) + fullMoon + 2 - century + Math.floor(century / 4)) % 7
  return new Date(year, 2, 28 + fullMoon - weekdayOfMoon)
}

/** The first such weekday from a day on. */
const weekdayFrom = (year: number, month: number, day: number, weekday: number): Date => {
  const first = new Date(year, month - 1, day)
  return addDays(first, (weekday - first.getDay() + 7) % 7)
}

/** Sweden's public holidays and the eves that are kept like them. Of two on one day the later one here is shown. */
function holidaysOf(year: number): ReadonlyMap<string, string> {
  const on = (month: number, day: number) => new Date(year, month - 1, day)
  const easter = easterOf(year)
  const friday = 5
  const saturday = 6
  const days: readonly (readonly [Date, string])[] = [
    [on(1, 1), "New Year's Day"],
    [on(1, 6), 'Epiphany'],
    [on(5, 1), 'May Day'],
    [on(6, 6), 'National Day'],
    [addDays(easter, -2), 'Good Friday'],
    [addDays(easter, -1), 'Easter Eve'],
    [easter, 'Easter Sunday'],
    [addDays(easter, 1), 'Easter Monday'],
    [addDays(easter, 39), 'Ascension Day'],
    [addDays(easter, 49), 'Whit Sunday'],
    [weekdayFrom(year, 6, 19, friday), "Midsummer's Eve"],
    [weekdayFrom(year, 6, 20, saturday), "Midsummer's Day"],
    [weekdayFrom(year, 10, 31, saturday), "All Saints' Day"],
    [on(12, 24), 'Christmas Eve'],
    [on(12, 25), 'Christmas Day'],
    [on(12, 26), 'Boxing Day'],
    [on(12, 31), "New Year's Eve"],
  ]
  return new Map(days.map(([day, title]) => [dayKey(day), title]))
}

const years = new Map<string, ReadonlyMap<string, string>>()

/** The holiday of a day key, in any year. */
export function holidayOn(key: string): string | undefined {
  const year = key.slice(0, 4)
  if (!years.has(year)) years.set(year, holidaysOf(Number(year)))
  return years.get(year)?.get(key)
}
