import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { setToastSink } from '@/ui/toasts/toastSink.ts'
import { openPageDatabase, type PageDatabase } from '../../../tests/pageDatabase.ts'
import { gardenService } from '../gardenService.ts'
import { plantStatus } from '../model/growth.ts'
import { createGardenPlay, type GardenPlay } from './gardenPlay.ts'
import { gardenStore } from './gardenStore.ts'

let database: PageDatabase
let play: GardenPlay
let said: unknown[]
const hourMs = 3_600_000

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-04T09:00') })
  said = []
  setToastSink((message) => String(said.push(message)))
  onTestFinished(() => {
    vi.useRealTimers()
    setToastSink(null)
  })
  database = await openPageDatabase()
  await gardenService.ensureStarter()
  await gardenStore.reload()
  play = createGardenPlay()
})

const pass = (hours: number) => vi.setSystemTime(Date.now() + hours * hourMs)
const sunflower = { x: 1, z: 1 }
const shown = () => gardenStore.rows().plants[0]!

test('a double click plants one seed and complains about nothing; the last seed leaves the hand empty', async () => {
  play.chooseSeed('daisy')
  for (const [x, left] of [
    [0, 1],
    [2, undefined],
  ] as const) {
    play.clickTile({ x, z: 0 })
    play.clickTile({ x, z: 0 })
    await vi.waitFor(() => expect(play.state.getState().busy).toBe(false))
    expect((await gardenService.listSeeds()).daisy).toBe(left)
  }
  expect(said).toEqual(Array(2).fill('Daisy planted. It is already having a drink.'))
  expect(play.state.getState()).toMatchObject({ seed: null, tool: 'water' })
})

test('water is seen at once, and taken back when it could not be saved', async () => {
  pass(8)
  const mend = database.failWhen((sql) => sql.startsWith('UPDATE garden_plants'))
  play.clickTile(sunflower)
  expect(plantStatus(shown()).thirsty).toBe(false)
  await vi.waitFor(() => expect(said).toEqual(['Could not save that. Nothing was changed.']))
  expect(plantStatus(shown()).thirsty).toBe(true)

  mend()
  pass(0.01)
  play.clickTile(sunflower)
  await vi.waitFor(async () =>
    expect(plantStatus((await gardenService.listPlants())[0]!).thirsty).toBe(false),
  )
  expect(plantStatus(shown()).thirsty).toBe(false)
})

test('a refusal is told in its own words, a fault in plain ones', async () => {
  play.chooseTool('pick')
  play.clickTile(sunflower)
  play.chooseTool('sun')
  play.clickTile(sunflower)
  expect(said).toEqual([
    'Only a flower in bloom can be picked.',
    'No sunshine right now. A focus session of 10+ minutes brings one.',
  ])
  pass(20)
  const mend = database.failWhen((sql) => sql.startsWith('UPDATE garden_plants'))
  play.chooseTool('pick')
  play.clickTile(sunflower)
  await vi.waitFor(() => expect(said.at(-1)).toBe('Could not pick that.'))
  mend()
  expect(await gardenService.basket()).toEqual([])
})

test('the arrows point at tiles and never leave the garden', async () => {
  for (const step of ['up', 'down', 'right', 'right', 'up', 'up'] as const) play.step(step)
  expect(play.state.getState().hover).toEqual({ x: 2, z: 0 })
  for (let count = 0; count < 5; count += 1) play.step('right')
  expect(play.state.getState().hover).toEqual({ x: 3, z: 0 })
})
