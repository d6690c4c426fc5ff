/*
 * Plays through a visit to the room against a page database, with the real store and room service,
 * and reads the outcome from the play state, the rows and the toasts. Each test opens its own room
 * through openRoom. The actions return nothing to await, so what follows a write is waited for
 * with vi.waitFor, while a refusal that comes before any write can be checked at once.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { openPageDatabase } from '../../../../tests/pageDatabase.ts'
import { runTogether } from '@/platform/index.ts'
import { rewardService } from '@/rewards/rewardService.ts'
import { setToastSink } from '@/ui/toasts/toastSink.ts'
import { roomCatalogue } from '../roomCatalogue.ts'
import { roomService } from '../roomService.ts'
import { createRoomPlay, type RoomPlay } from './roomPlay.ts'
import { createRoomStore } from './roomStore.ts'
import { roomStatus, storedThings } from './roomThings.ts'

// The toast sink and the spies outlive a test, so they are taken down here; otherwise a later
// toast would land in the list of an earlier test.
afterEach(() => {
  setToastSink(null)
  vi.restoreAllMocks()
})

const catalogueItem = (id: string) => roomCatalogue.find((item) => item.id === id)!

/** A room with its cactus, and these things in storage. */
async function openRoom(...owned: readonly string[]) {
  const database = await openPageDatabase()
  const said: unknown[] = []
  // push returns the new length, so each toast gets a different string as its answer.
  setToastSink((message) => String(said.push(message)))
  for (const id of owned) await roomService.addOwned(id)
  const store = createRoomStore()
  await store.reload()
  const play = createRoomPlay(store)
  // Looks the row up anew at each call, because the store's rows change after a write. With two of
  // a kind it finds the oldest.
  const rowOf = (itemId: string) => store.rows().items.find((row) => row.item_id === itemId)!
  return { database, said, store, play, rowOf, state: () => play.state.getState() }
}

test('a thing is placed, turned and put away again, and never where it may not be', async () => {
  const { said, play, rowOf, state } = await openRoom('room-desk')
  play.startPlacing(rowOf('room-desk'))
  expect(state().placing).toMatchObject({ x: 1, z: 1, rot: 0 })

  // The desk is two cells wide and held by its centre, so it lands on x 1, z 4, where the cactus
  // is in its way.
  play.follow({ x: 2, z: 4.5 })
  play.place()
  expect(said).toEqual(['Something is in the way'])
  expect(state().placing).not.toBeNull()

  play.follow({ x: 5, z: 5.5 })
  play.place()
  await vi.waitFor(() => expect(state()).toMatchObject({ placing: null, selectedId: rowOf('room-desk').id }))
  expect(rowOf('room-desk')).toMatchObject({ placed: 1, x: 4, z: 5, rot: 0 })

  // Turned at 4, 5 the desk would cover z 5 and 6, and the room ends after z 5.
  play.turn()
  expect(said.at(-1)).toBe("Can't turn it here: outside the room.")
  play.putAway()
  await vi.waitFor(() => expect(state().selectedId).toBeNull())
  expect(rowOf('room-desk')).toMatchObject({ placed: 0, x: 4, z: 5 })
})

// Each row names what last settled the spot, does it, and gives the spot that must come back. The
// turned desk is first carried to 3, 3 by the pointer; the turn then settles that spot as well as
// the rotation.
test.each<readonly [string, (play: RoomPlay) => void, object]>([
  ['was offered', () => undefined, { x: 1, z: 1, rot: 0 }],
  ['was led by keys', (play) => play.step('right'), { x: 2, z: 1, rot: 0 }],
  ['was turned', (play) => (play.follow({ x: 4, z: 3.5 }), play.turn()), { x: 3, z: 3, rot: 1 }],
])('whatever the pointer passes on its way to the buttons, a thing stays where it %s', async (...row) => {
  const [, lead, expected] = row
  const { play, rowOf, state } = await openRoom('room-desk')
  play.startPlacing(rowOf('room-desk'))
  lead(play)
  for (const z of [3.5, 5.5, 6.5]) play.follow({ x: 5, z })
  play.goBack()
  expect(state().placing).toMatchObject(expected)
})

test('a thing whose place cannot be saved stays in the hand', async () => {
  const { database, said, play, rowOf, state } = await openRoom('room-chair')
  play.startPlacing(rowOf('room-chair'))
  // The save fails before place can clear the hand. The one toast expected comes from the store,
  // as the play swallows the error.
  database.failWhen((sql) => sql.startsWith('UPDATE room_items'))
  play.place()
  await vi.waitFor(() => expect(said).toHaveLength(1))
  expect(state().placing).toMatchObject({ rowId: rowOf('room-chair').id })
  expect(rowOf('room-chair').placed).toBe(0)
})

test('what was bought is taken up at once, but for the second room', async () => {
  const { said, store, play, rowOf, state } = await openRoom('room-lamp')
  vi.spyOn(rewardService, 'buy').mockImplementation(async (_ware, deliver) => {
    await runTogether(await deliver())
    return undefined
  })
  play.showTab('shop')
  play.buy(catalogueItem('room-lamp'))
  // Dropped, because the first call has already set busy. One lamp owned and one bought make the
  // two below.
  play.buy(catalogueItem('room-lamp'))
  // Waiting for busy to be false matters too: the purchase of the second room below would
  // otherwise be ignored.
  await vi.waitFor(() => expect(state()).toMatchObject({ tab: 'things', busy: false }))
  const lamps = store.rows().items.filter((row) => row.item_id === 'room-lamp')
  expect(lamps).toHaveLength(2)
  expect(state().placing?.rowId).toBe(lamps[1]!.id)

  play.stop()
  play.buy(catalogueItem('room-second'))
  await vi.waitFor(() => expect(said.at(-1)).toContain('small house'))
  expect(rowOf('room-second').placed).toBe(0)
  expect(state().placing).toBeNull()
  // Neither list nor status counts the second room: both lamps are in storage and the cactus is
  // the one thing placed.
  expect(storedThings(store.rows().items).map(({ item, rows }) => [item.id, rows.length])).toEqual([
    ['room-lamp', 2],
  ])
  expect(roomStatus(store.rows().items)).toMatch(/^1 thing placed/)
})
