import { expect, test } from 'vitest'
import {
  advanceGrowth,
  applySunshineGrowth,
  bloomEtaText,
  type GardenPlant,
  gardenSummary,
  giftSpeciesForDay,
  growthStage,
  plantStatus,
  regrowAfterPick,
} from './growth.ts'

const hours = (count: number) => count * 3_600_000
const at = (text: string) => new Date(`2026-03-${text}`)

const plant = (fields: Partial<GardenPlant> = {}): GardenPlant => {
  const planted = at('10T08:00').toISOString()
  return {
    id: 'a',
    species: 'tulip',
    x: 0,
    z: 0,
    planted_at: planted,
    watered_at: planted,
    growth_ms: 0,
    last_tick: planted,
    bloomed_at: null,
    gathered: 0,
    ...fields,
  }
}

test('a plant grows for a day after its watering, then waits', () => {
  const evening = plantStatus(plant(), at('10T20:00'))
  expect(evening).toMatchObject({ growth: hours(12), stage: 'sprout', thirsty: true, dry: false })
  expect(plantStatus(plant(), at('10T12:59')).thirsty).toBe(false)
  expect(plantStatus(plant(), at('11T08:00'))).toMatchObject({
    growth: hours(24),
    stage: 'bud',
    dry: true,
    etaText: 'Waiting for a drink',
  })
  expect(plantStatus(plant(), at('20T08:00')).growth).toBe(hours(24))
})

test('many small steps grow as much as one, and a clock set back takes nothing', () => {
  let stepped = plant()
  for (let hour = 0; hour < 40; hour += 0.7)
    stepped = { ...stepped, ...advanceGrowth(stepped, at('10T08:00').getTime() + hours(hour)) }
  expect(stepped.growth_ms).toBe(hours(24))
  expect(advanceGrowth(stepped, at('09T08:00'))).toMatchObject({
    growth_ms: hours(24),
    last_tick: stepped.last_tick,
  })
})

test('a flower carries the moment at which it bloomed, however late one looks', () => {
  const tenOClock = at('10T10:00').toISOString()
  const sunflower = plant({
    species: 'sunflower',
    growth_ms: hours(20),
    watered_at: tenOClock,
    last_tick: tenOClock,
  })
  expect(advanceGrowth(sunflower, at('10T18:00')).bloomed_at).toBe(at('10T14:00').toISOString())
  const unnoted = plant({ growth_ms: hours(36) })
  expect(advanceGrowth(unnoted, at('12T18:00')).bloomed_at).toBe(at('12T18:00').toISOString())
})

test('without water nothing grows, and an unknown species takes a day', () => {
  expect(plantStatus(plant({ watered_at: null }), at('11T08:00'))).toMatchObject({
    growth: 0,
    thirsty: true,
    dry: true,
  })
  expect(plantStatus(plant({ species: 'fern', watered_at: 'soon' }), at('11T08:00')).growth).toBe(0)
  expect(plantStatus(plant({ species: 'fern' }), at('11T08:00')).bloomed).toBe(true)
})

test('sunshine adds three hours and can open the flower', () => {
  const now = at('10T08:00')
  expect(applySunshineGrowth(plant({ growth_ms: hours(34) }), now)).toEqual({
    growth_ms: hours(36),
    bloomed_at: now.toISOString(),
  })
  expect(applySunshineGrowth(plant({ growth_ms: hours(31) }), now)).toEqual({
    growth_ms: hours(34),
    bloomed_at: null,
  })
})

test('stages begin at their share of full growth', () => {
  expect([0.0999, 0.1, 0.35, 0.65, 1].map(growthStage)).toEqual(['seed', 'sprout', 'leafy', 'bud', 'bloom'])
})

test('a picked plant starts again with leaves', () => {
  const picked = regrowAfterPick(plant({ species: 'sunflower', gathered: null }), at('10T08:00'))
  expect(picked).toMatchObject({ growth_ms: 30_240_000, bloomed_at: null, gathered: 1 })
  expect(picked).not.toHaveProperty('watered_at')
})

test.each([
  ['10T13:00:30', 'Blooming now'],
  ['10T13:45', 'Blooms very soon'],
  ['10T15:00', 'Blooms this afternoon'],
  ['10T22:30', 'Blooms tonight'],
  ['11T00:30', 'Blooms tomorrow morning'],
  ['11T18:00', 'Blooms tomorrow evening'],
  ['13T06:00', 'Blooms in 3 days'],
])('a bloom on March %s is told as "%s"', (eta, words) => {
  expect(bloomEtaText(at(eta), at('10T13:00'))).toBe(words)
})

test('the summary names the plant that blooms first, not one that has stopped', () => {
  const now = at('10T20:00')
  const plants = [
    plant({ id: 'dry', growth_ms: hours(35), watered_at: null }),
    plant({ id: 'tulip' }),
    plant({ id: 'sunflower', species: 'sunflower' }),
    plant({ id: 'open', bloomed_at: now.toISOString() }),
  ]
  expect(gardenSummary(plants, now)).toMatchObject({
    thirsty: 3,
    next: { plant: { id: 'sunflower' }, text: 'Blooms tomorrow morning' },
    count: 4,
    bloomed: 1,
  })
  expect(gardenSummary([], now).next).toBeNull()
})

test('every PC gives the same free seed', () => {
  const days = ['2026-01-01', '2026-01-02', '2026-01-03', '2026-12-22']
  expect(days.map(giftSpeciesForDay)).toEqual(['poppy', 'cosmos', 'marigold', 'tulip'])
})
