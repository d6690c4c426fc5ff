import { expect, test } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { runQuery } from '@/platform/index.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { describeInZones } from '../../tests/timeZones.ts'
import { toLocalTime } from './localTime.ts'

const halfHourMs = 1_800_000

describeInZones(['UTC', 'America/New_York', 'Europe/Berlin', 'Asia/Kolkata', 'Pacific/Auckland'], () => {
  test('a stored time falls on the day that the page gives it, also when the clocks change', async () => {
    await openPageDatabase()
    const first = Date.UTC(2024, 11, 31)
    const times = Array.from({ length: 366 * 48 }, (_, index) => new Date(first + index * halfHourMs))
    const rows = await runQuery<{ day: string; hour: number }>(
      `SELECT date(value, ${toLocalTime('value')}) AS day,
         CAST(strftime('%H', value, ${toLocalTime('value')}) AS INTEGER) AS hour
       FROM json_each(?)`,
      [JSON.stringify(times)],
    )
    expect(rows).toEqual(times.map((time) => ({ day: dayKey(time), hour: time.getHours() })))
  })
})
