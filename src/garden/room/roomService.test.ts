/*
 * Runs the room's storage against a page database that each test touching rows opens first. The
 * tests cover the starter gift and its undoing on failure, then a bought thing's way from storage
 * into the room and back. The last one needs no database, as it only looks names up in the
 * catalogue.
 */
import { expect, test } from 'vitest'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { findRoomItem } from './roomCatalogue.ts'
import { roomService } from './roomService.ts'

test('the cactus is given once, also when two pages open the room together', async () => {
  const database = await openPageDatabase()
  // Both calls can find the flag missing before either has written it. The fixed row id with
  // INSERT OR IGNORE still leaves one cactus.
  await Promise.all([roomService.ensureStarter(), roomService.ensureStarter()])
  expect(await roomService.list()).toMatchObject([{ item_id: 'room-cactus', placed: 1, x: 1, z: 4, rot: 0 }])

  // Storing keeps the row and the flag, so a further ensureStarter returns early and does not put
  // the cactus back into the room.
  await roomService.store('starter-cactus')
  await roomService.ensureStarter()
  expect(await roomService.list()).toMatchObject([{ id: 'starter-cactus', placed: 0 }])
  const [flag] = await database.query<{ value: string }>(
    "SELECT value FROM reward_meta WHERE key = 'room_started'",
  )
  expect(Date.parse(JSON.parse(flag!.value) as string)).toBeGreaterThan(0)
})

test('a cactus that fails to arrive is given the next time', async () => {
  const database = await openPageDatabase()
  // The flag is written after the cactus in the same batch, so an empty list shows that the insert
  // was undone with it.
  const works = database.failWhen((sql) => sql.includes('reward_meta (key'))
  await expect(roomService.ensureStarter()).rejects.toThrow()
  expect(await roomService.list()).toEqual([])
  works()
  await roomService.ensureStarter()
  expect(await roomService.list()).toHaveLength(1)
})

test('a bought thing waits in storage, and goes back there without forgetting its spot', async () => {
  await openPageDatabase()
  expect(await roomService.owns('room-desk')).toBe(false)
  await roomService.addOwned('room-desk')
  await roomService.addOwned('room-second')
  const [desk] = await roomService.list()
  // The insert names no spot, yet the row has to read back with zeros.
  expect(desk).toMatchObject({ item_id: 'room-desk', placed: 0, x: 0, z: 0, rot: 0 })
  expect(await roomService.owns('room-second')).toBe(true)

  await roomService.place(desk!.id, { x: 3, z: 1, rot: 2 })
  expect((await roomService.list())[0]).toMatchObject({ placed: 1, x: 3, z: 1, rot: 2 })
  await roomService.store(desk!.id)
  expect((await roomService.list())[0]).toMatchObject({ placed: 0, x: 3, z: 1, rot: 2 })
})

test('a vase is named after its flower', () => {
  expect(findRoomItem('vase:tulip')).toMatchObject({ name: 'Tulip bouquet', emoji: '🌷', rare: false })
  expect(findRoomItem('vase:tulip:rare')).toMatchObject({ name: 'Rare tulip bouquet', rare: true })
  // Every plain object inherits "constructor", so a careless lookup by key would find a flower
  // there.
  for (const unknown of ['vase:orchid', 'vase:constructor', 'room-piano', ''])
    expect(findRoomItem(unknown)).toBeNull()
})
