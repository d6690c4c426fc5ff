import { dayMs, minuteMs } from '@/dates/milliseconds.ts'

/** No clock is changed twice within one. */
const weekMs = 7 * dayMs
const firstMs = Date.UTC(2000, 0, 1)

/** How far the clocks here are ahead of UTC. */
const minutesAhead = (time: number): number => -new Date(time).getTimezoneOffset()

function changeBetween(before: number, after: number): number {
  if (after - before <= minuteMs) return after
  const middle = before + Math.floor((after - before) / minuteMs / 2) * minuteMs
  return minutesAhead(middle) === minutesAhead(before)
    ? changeBetween(middle, after)
    : changeBetween(before, middle)
}

/**
 * What turns a column's time into local time, as a modifier of SQLite's date functions. Its own 'localtime' asks the
 * system for the zone at every row, which takes longer than all the rest of a count.
 */
export function toLocalTime(column: string): string {
  let ahead = minutesAhead(firstMs)
  let shift = `'${ahead} minutes'`
  for (let time = firstMs; time < Date.now(); time += weekMs) {
    const next = minutesAhead(time + weekMs)
    if (next === ahead) continue
    const changed = new Date(changeBetween(time, time + weekMs)).toISOString()
    // The latest change comes first: most rows are young.
    shift = `iif(${column} >= '${changed}', '${next} minutes', ${shift})`
    ahead = next
  }
  return shift
}
