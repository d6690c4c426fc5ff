import { expect, test } from 'vitest'
import { gardenSummary, type GardenPlant, plantStatus } from '../model/growth.ts'
import { plantHint, savingsText, statusLine } from './gardenWords.ts'

const now = new Date('2026-03-10T12:00')
const tulip = (hoursOfGrowth: number, wateredHoursAgo: number, id = 'a'): GardenPlant => ({
  id,
  species: 'tulip',
  x: 0,
  z: 0,
  planted_at: null,
  watered_at: new Date(now.getTime() - wateredHoursAgo * 3_600_000).toISOString(),
  growth_ms: hoursOfGrowth * 3_600_000,
  last_tick: now.toISOString(),
  bloomed_at: null,
  gathered: 0,
})

test('the status line tells who is thirsty and what blooms next', () => {
  const line = (...plants: GardenPlant[]) => statusLine(gardenSummary(plants, now))
  expect(line()).toBe('A fresh plot, waiting for you.')
  expect(line(tulip(12, 1))).toBe('Everyone is happy · Tulip: blooms tomorrow afternoon')
  expect(line(tulip(12, 6))).toBe('1 flower would love water · Tulip: blooms tomorrow afternoon')
  expect(line(tulip(12, 30), tulip(1, 30, 'b'))).toBe('2 flowers would love water')
})

test('the hint over a plant says what it needs', () => {
  const hint = (plant: GardenPlant) => plantHint({ plant, status: plantStatus(plant, now) })
  expect(hint(tulip(12, 6))).toBe('Tulip · Sprout · would love water')
  expect(hint(tulip(12, 30))).toBe('Tulip · Sprout · Waiting for a drink')
  expect(hint(tulip(36, 1))).toBe('Tulip · In bloom')
})

test.each([
  [100, 20, '50 coins to go, about 3 days at your pace.'],
  [149, 20, '1 coin to go, about 1 day at your pace.'],
  [100, 0, '50 coins to go.'],
  [150, 20, 'Pick a signpost in the garden, or use the button.'],
])('with %i coins at %i a day the next patch says "%s"', (balance, pace, words) => {
  expect(savingsText(150, balance, pace)).toBe(words)
})
