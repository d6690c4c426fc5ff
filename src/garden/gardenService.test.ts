import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { seededRandom } from '@/random/seeded.ts'
import { openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'
import { gardenService } from './gardenService.ts'
import { gardenTiming, plantStatus, speciesGrowMs } from './model/growth.ts'
import { landTiles, ownedLandBlocks } from './model/land.ts'

const hourMs = 3_600_000
let database: PageDatabase

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-04T09:00') })
  onTestFinished(() => void vi.useRealTimers())
  database = await openPageDatabase()
})

const pass = (hours: number) => vi.setSystemTime(Date.now() + hours * hourMs)

let sessions = 0
const focus = (minutes = 25, type: string | null = 'focus', startedAt = new Date()) =>
  database.query('INSERT INTO pomodoro_sessions (id, start_at, duration_minutes, type) VALUES (?, ?, ?, ?)', [
    `s${(sessions += 1)}`,
    startedAt.toISOString(),
    minutes,
    type,
  ])

test('the garden starts once, with a sprout and a pouch that lose against an account', async () => {
  expect(await Promise.all([gardenService.ensureStarter(), gardenService.ensureStarter()])).toEqual([
    true,
    true,
  ])
  expect(await gardenService.ensureStarter()).toBe(false)
  expect(await gardenService.listSeeds()).toEqual({ sunflower: 3, daisy: 2 })
  const [plant, ...others] = await gardenService.listPlants()
  expect(others).toEqual([])
  expect(plantStatus(plant!)).toMatchObject({ stage: 'sprout', thirsty: false })
  const stamps = await database.query(
    `SELECT updated_at FROM garden_plants UNION SELECT updated_at FROM garden_seeds
      UNION SELECT updated_at FROM garden_gifts UNION SELECT updated_at FROM reward_meta`,
  )
  expect(stamps).toEqual([{ updated_at: '1970-01-01T00:00:00.000Z' }])
})

test('a start that was cut short is completed, without a second pouch', async () => {
  await database.query("INSERT INTO garden_gifts (key, kind) VALUES ('starter', 'starter')")
  expect(await gardenService.ensureStarter()).toBe(false)
  expect(await gardenService.listPlants()).toHaveLength(1)
  expect(await gardenService.listSeeds()).toEqual({})
  expect((await gardenService.status()).started).toBe(true)
})

test('quick clicks plant one plant and spend one drop for each gift of sunshine', async () => {
  await gardenService.ensureStarter()
  const planting = { species: 'daisy', x: 0, z: 0 }
  const planted = await Promise.allSettled([gardenService.plant(planting), gardenService.plant(planting)])
  expect(planted.map(({ status }) => status)).toEqual(['fulfilled', 'rejected'])
  expect(await gardenService.listSeeds()).toMatchObject({ daisy: 1 })

  await focus()
  await gardenService.syncSunshine()
  const [first, second] = await gardenService.listPlants()
  const given = await Promise.allSettled([
    gardenService.applySunshine(first!.id),
    gardenService.applySunshine(second!.id),
    gardenService.water([first!.id]),
  ])
  expect(given.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled'])
  const [shone] = await gardenService.listPlants()
  expect(shone!.growth_ms).toBe(first!.growth_ms! + gardenTiming.sunshineMs)
})

test('focus sessions become sunshine, six drops at most, and the rest follows within the week', async () => {
  expect(await gardenService.sunshineForSession('s1')).toBe(false)
  await gardenService.ensureStarter()
  pass(10 * 24)
  await focus(25, 'focus', new Date(Date.now() - 8 * 24 * hourMs))
  await focus(9)
  await focus(25, 'break')
  expect(await gardenService.syncSunshine()).toBe(0)
  for (let count = 0; count < 7; count += 1) await focus(10, count === 0 ? null : 'focus')
  expect(await gardenService.syncSunshine()).toBe(6)
  const [plant] = await gardenService.listPlants()
  await gardenService.applySunshine(plant!.id)
  expect(await gardenService.sunshineForSession(`s${sessions}`)).toBe(true)
  expect(await gardenService.sunshineHeld()).toBe(6)
})

test('the seed of the day is given once, to whoever has shown up', async () => {
  const now = new Date('2026-01-01T12:00')
  expect(await gardenService.giftState({ showedUp: false, now })).toMatchObject({
    available: false,
    claimed: false,
    species: 'poppy',
  })
  expect(await gardenService.claimDailyGift({ showedUp: false, now })).toBeNull()
  expect(await gardenService.claimDailyGift({ showedUp: true, now })).toEqual({ species: 'poppy' })
  expect(await gardenService.claimDailyGift({ showedUp: true, now })).toBeNull()
  expect(await gardenService.listSeeds()).toEqual({ poppy: 1 })
})

test('plants that two PCs put on one tile each get their own', async () => {
  await gardenService.ensureStarter()
  await database.query(
    `INSERT INTO garden_plants (id, species, x, z, planted_at) VALUES
      ('late', 'daisy', 1, 1, '2026-05-06'), ('later', 'tulip', 1, 1, '2026-05-07')`,
  )
  await gardenService.spreadPlants()
  const places = (await gardenService.listPlants()).map(({ id, x, z }) => `${id} ${x},${z}`)
  expect(places).toEqual(['starter-sunflower 1,1', 'late 0,1', 'later 1,0'])
})

const land = (n: number) => ({ id: `garden-land-${n}`, kind: 'land' })

test('land is bought in order, next to the garden', async () => {
  const east = { site: { bx: 1, bz: 0 } }
  await expect(gardenService.addOwned(land(2), east)).rejects.toThrow('Buy the earlier patch first.')
  await expect(gardenService.addOwned(land(1), { site: { bx: 2, bz: 0 } })).rejects.toThrow(
    'Pick a signpost next to your garden.',
  )
  await gardenService.addOwned(land(1), east)
  expect(await gardenService.listLand()).toMatchObject([{ patch_id: 'p1@1,0' }])
  await expect(gardenService.addOwned(land(1), east)).rejects.toThrow('You already own that patch.')
  await expect(gardenService.addOwned(land(3), east)).rejects.toThrow('That patch opens in a later update.')
})

/** The garden as a child would keep it: a list of pots, and water that lasts a day. */
type Pot = { readonly species: string; readonly full: number; grown: number; water: number; picked: number }

test.each([1, 2, 3, 4])('a garden in random use keeps its books (seed %i)', async (seed) => {
  const random = seededRandom(seed)
  const choose = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!
  await gardenService.ensureStarter()
  const pots = new Map<string, Pot>([
    [
      '1,1',
      { species: 'sunflower', full: speciesGrowMs('sunflower'), grown: 4.8 * hourMs, water: 24, picked: 0 },
    ],
  ])
  const pouch: Record<string, number> = { sunflower: 3, daisy: 2 }
  let drops = 0
  let unpaidSessions = 0
  let vases = 0

  const grow = (pot: Pot, hours: number) => {
    if (pot.grown < pot.full)
      pot.grown = Math.min(pot.full, pot.grown + Math.max(0, Math.min(hours, pot.water)) * hourMs)
    pot.water -= hours
  }
  const collect = () => {
    const fresh = Math.min(unpaidSessions, gardenTiming.sunshineHeld - drops)
    drops += fresh
    unpaidSessions -= fresh
  }
  const idAt = async (tile: string) =>
    (await gardenService.listPlants()).find(({ x, z }) => `${x},${z}` === tile)!.id

  const acts: Record<string, () => Promise<void>> = {
    async wait() {
      const hours = choose([1, 4, 9, 30])
      pass(hours)
      for (const pot of pots.values()) grow(pot, hours)
    },
    async plant() {
      const species = choose(['sunflower', 'daisy', 'tulip'])
      const tile = choose([...landTiles(ownedLandBlocks())])
      const [x, z] = tile.split(',').map(Number)
      const fits = !pots.has(tile) && (pouch[species] ?? 0) > 0
      const clicks = [1, 2].map(() => gardenService.plant({ species, x: x!, z: z! }))
      const done = (await Promise.allSettled(clicks)).filter(({ status }) => status === 'fulfilled')
      expect(done).toHaveLength(fits ? 1 : 0)
      if (!fits) return
      pouch[species]! -= 1
      pots.set(tile, { species, full: speciesGrowMs(species), grown: 0, water: 24, picked: 0 })
    },
    async water() {
      const tile = choose([...pots.keys()])
      await gardenService.water([await idAt(tile)])
      pots.get(tile)!.water = 24
    },
    async pick() {
      const tile = choose([...pots.keys()])
      const pot = pots.get(tile)!
      const id = await idAt(tile)
      const clicks = await Promise.allSettled([gardenService.pick(id), gardenService.pick(id)])
      const ripe = pot.grown >= pot.full
      expect(clicks.map(({ status }) => status === 'fulfilled')).toEqual([ripe, ripe])
      if (!ripe) return
      vases += 1
      pot.picked += 1
      pot.grown = pot.full * 0.35
    },
    async focus() {
      await focus()
      unpaidSessions += 1
      await gardenService.syncSunshine()
      collect()
    },
    async shine() {
      const tile = choose([...pots.keys()])
      const pot = pots.get(tile)!
      const id = await idAt(tile)
      const [stored] = await database.query<{ bloomed_at: string | null }>(
        'SELECT bloomed_at FROM garden_plants WHERE id = ?',
        [id],
      )
      const fits = drops > 0 && !stored!.bloomed_at
      const given = await gardenService.applySunshine(id).then(
        () => true,
        () => false,
      )
      expect(given).toBe(fits)
      if (!fits) return
      drops -= 1
      pot.grown = Math.min(pot.full, pot.grown + gardenTiming.sunshineMs)
    },
    async buy() {
      await gardenService.addOwned({ id: 'garden-tulip', kind: 'seed', species: 'tulip' })
      pouch.tulip = (pouch.tulip ?? 0) + 3
    },
    async failingWrite() {
      const mend = database.failWhen((sql) => /garden_plants/.test(sql) && !sql.startsWith('SELECT'))
      const id = await idAt(choose([...pots.keys()]))
      const outcomes = await Promise.allSettled([
        gardenService.pick(id),
        gardenService.applySunshine(id),
        gardenService.plant({ species: 'daisy', x: 3, z: 3 }),
        gardenService.water([id]),
      ])
      mend()
      expect(outcomes.every(({ status }) => status === 'rejected')).toBe(true)
    },
  }

  for (let step = 0; step < 120; step += 1) {
    await choose(Object.values(acts))()
    const plants = await gardenService.listPlants()
    const shown = plants.map((plant) => [`${plant.x},${plant.z}`, plant.species, plantStatus(plant).growth])
    const expected = [...pots].map(([tile, { species, grown }]) => [tile, species, Math.round(grown)])
    expect(shown.sort()).toEqual(expected.sort())
    expect(await gardenService.listSeeds()).toEqual(
      Object.fromEntries(Object.entries(pouch).filter(([, count]) => count > 0)),
    )
    expect(await gardenService.sunshineHeld()).toBe(drops)
    expect(await gardenService.basket()).toHaveLength(vases)
  }
})
