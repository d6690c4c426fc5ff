// @vitest-environment happy-dom
import { addMinutes, format } from 'date-fns'
import { afterEach, expect, test, vi } from 'vitest'
import { describeInZones } from '../../../tests/timeZones.ts'
import { sendNotices } from './useWindDown.ts'

afterEach(() => vi.unstubAllGlobals())

describeInZones(['UTC', 'America/New_York'], () => {
  test.each([
    ['00:00', ['23:20', '00:00']],
    ['23:00', ['22:20', '23:00']],
    ['19:30', ['18:50', '19:30']],
  ])('with a bedtime of %s each evening has its two notices', (bedtime, times) => {
    localStorage.clear()
    let now = new Date(2026, 0, 5, 12)
    const sent: string[] = []
    vi.stubGlobal('AppBridge', { sendNotification: () => void sent.push(format(now, 'HH:mm')) })
    for (; now < new Date(2026, 0, 8, 12); now = addMinutes(now, 10))
      sendNotices({ enabled: true, bedtime, leadMin: 45 }, now)
    expect(sent).toEqual([...times, ...times, ...times])
  })
})

test.each([
  ['2026-01-05T23:10', ['23:10']],
  ['2026-01-05T23:40', []],
  ['2026-01-06T02:00', []],
])('opened at %s, after a bedtime of 23:00, it says good night at %j', (openedAt, times) => {
  localStorage.clear()
  const sent: string[] = []
  let now = new Date(openedAt)
  vi.stubGlobal('AppBridge', { sendNotification: () => void sent.push(format(now, 'HH:mm')) })
  for (; now < new Date(2026, 0, 6, 12); now = addMinutes(now, 5))
    sendNotices({ enabled: true, bedtime: '23:00', leadMin: 45 }, now)
  expect(sent).toEqual(times)
})
