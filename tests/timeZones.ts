import { afterAll, beforeAll, describe, expect } from 'vitest'

/** Zones with their offsets in minutes in January 2026, as `Date` counts them: west is positive. */
const zones = {
  UTC: 0,
  'America/New_York': 300,
  'Europe/Berlin': -60,
  'Asia/Kolkata': -330,
  'Pacific/Auckland': -780,
} as const
export type TestZone = keyof typeof zones

/** Runs the tests in each zone. Test files run in processes of their own, whose zone follows the environment. */
export function describeInZones(names: readonly TestZone[], tests: (zone: TestZone) => void): void {
  describe.each(names)('in %s', (zone) => {
    const before = process.env.TZ
    beforeAll(() => {
      process.env.TZ = zone
      expect(new Date('2026-01-15T12:00:00Z').getTimezoneOffset()).toBe(zones[zone])
    })
    afterAll(() => {
      if (before === undefined) delete process.env.TZ
      else process.env.TZ = before
    })
    tests(zone)
  })
}
