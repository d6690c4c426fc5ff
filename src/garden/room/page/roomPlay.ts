import { createStore } from 'zustand/vanilla'
import { refusalText } from '@/platform/refusal.ts'
import { buyItem } from '../../shop/buyItem.ts'
import { withFields } from '@/store/drafts.ts'
import type { RowStore } from '@/store/rowStore.ts'
import { toastSink, type ToastType } from '@/ui/toasts/toastSink.ts'
import type { Step } from '../../model/steps.ts'
import { secondRoomId } from '@/rewards/reconcile/ownedOnce.ts'
import { findRoomItem, type RoomCatalogueItem, type RoomThing } from '../roomCatalogue.ts'
import type { Cell, RoomSpot } from '../roomGeometry.ts'
import { checkRoomPlacement, findFreeSpot, snapToCell, stepSpot, type Verdict } from '../roomPlacement.ts'
import { roomService, type RoomItem } from '../roomService.ts'
import type { RoomRows } from './roomStore.ts'
import { roomState } from './roomThings.ts'

export type RoomTab = 'things' | 'shop'

/** What is being placed, and where it would go now. */
export type Placing = RoomSpot & { readonly rowId: string; readonly item: RoomThing }

type RoomPlayState = {
  readonly tab: RoomTab
  readonly selectedId: string | null
  readonly placing: Placing | null
  /** A purchase is under way. */
  readonly busy: boolean
}

const say = (message: string, type: ToastType = 'info') => void toastSink()?.(message, type)
const quarterTurn = <T extends RoomSpot>(spot: T): T => ({ ...spot, rot: (spot.rot + 1) % 4 })

export const verdictOf = (placing: Placing, rows: readonly RoomItem[]): Verdict =>
  checkRoomPlacement({ ...placing, ...roomState(rows, placing.rowId) })

/** What the user does in the room during one visit. */
export function createRoomPlay(store: RowStore<RoomRows>) {
  const state = createStore<RoomPlayState>(() => ({
    tab: 'things',
    selectedId: null,
    placing: null,
    busy: false,
  }))
  const set = state.setState
  const rows = () => store.rows().items
  /** Where the thing in the hand was offered or led by keys. The pointer only tries other spots, until it clicks. */
  let offered: RoomSpot = { x: 1, z: 1, rot: 0 }

  /** The selected thing where it stands. */
  function selected(): Placing | null {
    const row = rows().find(({ id }) => id === state.getState().selectedId)
    const item = row && findRoomItem(row.item_id)
    return row && item ? { rowId: row.id, item, x: row.x, z: row.z, rot: row.rot } : null
  }

  const savePlace = ({ rowId, x, z, rot }: Placing) =>
    store.change(withFields('items', [rowId], { placed: 1, x, z, rot }), () =>
      roomService.place(rowId, { x, z, rot }),
    )

  function takeUp(placing: Placing): void {
    offered = placing
    set({ selectedId: null, placing })
  }

  function start(row: RoomItem): void {
    const item = findRoomItem(row.item_id)
    if (!item) return
    const spot = findFreeSpot({ item, ...roomState(rows(), row.id) }) ?? { x: 1, z: 1, rot: 0 }
    takeUp({ rowId: row.id, item, ...spot })
  }

  /** Moves what is being placed, and draws nothing when it stays where it is. */
  function moveTo(spot: RoomSpot): void {
    const { placing } = state.getState()
    if (placing && (spot.x !== placing.x || spot.z !== placing.z || spot.rot !== placing.rot))
      set({ placing: { ...placing, ...spot } })
  }

  function leadTo(spot: RoomSpot): void {
    offered = spot
    moveTo(spot)
  }

  async function place(): Promise<void> {
    const { placing } = state.getState()
    if (!placing) return
    const { ok, reason } = verdictOf(placing, rows())
    if (!ok) return say(reason)
    await savePlace(placing)
    // Meanwhile another thing may have been taken up.
    if (state.getState().placing === placing) set({ placing: null, selectedId: placing.rowId })
  }

  async function turn(): Promise<void> {
    const { placing } = state.getState()
    if (placing) {
      if (placing.item.layer !== 'wall') leadTo(quarterTurn(placing))
      return
    }
    const thing = selected()
    if (!thing) return
    if (thing.item.layer === 'wall') return say('Move a painting to switch walls.')
    const turned = quarterTurn(thing)
    const { ok, reason } = verdictOf(turned, rows())
    if (!ok) return say(`Can't turn it here: ${reason.toLowerCase()}.`)
    await savePlace(turned)
  }

  async function putAway(): Promise<void> {
    const { selectedId, placing } = state.getState()
    if (!selectedId || placing) return
    await store.change(withFields('items', [selectedId], { placed: 0 }), () => roomService.store(selectedId))
    set({ selectedId: null })
  }

  async function buy({ id, name }: RoomCatalogueItem): Promise<void> {
    if (state.getState().busy) return
    set({ busy: true })
    try {
      await buyItem(id)
      await store.reload()
      if (id === secondRoomId)
        return say('Your room grew into a small house. Walk through the doorway.', 'success')
      say(`${name} is yours. Pick a spot for it.`, 'success')
      const newest = rows().findLast((row) => row.item_id === id && !row.placed)
      if (newest) {
        set({ tab: 'things' })
        start(newest)
      }
    } catch (error) {
      say(refusalText(error, 'Could not buy that.'))
    } finally {
      set({ busy: false })
    }
  }

  /** What a write could not do is said by the store; what was begun stays as it was. */
  const quietly = (work: () => Promise<void>) => () => void work().catch(() => undefined)

  return {
    state,
    showTab: (tab: RoomTab) => set({ tab }),
    select: (selectedId: string | null) => set({ selectedId }),
    startPlacing: start,
    /** Begins with a thing that is named from outside; one that is not there means nothing. */
    async placeRow(id: string) {
      const find = () => rows().find((owned) => owned.id === id)
      // It may have come a moment ago.
      if (!find()) await store.reload()
      const row = find()
      if (!row || !findRoomItem(row.item_id)) return
      set({ tab: 'things' })
      start(row)
    },
    moveSelected() {
      const placing = selected()
      if (placing) takeUp(placing)
    },
    follow(hit: Cell) {
      const { placing } = state.getState()
      if (placing) moveTo(snapToCell(placing.item, hit, placing.rot))
    },
    /** The pointer is on the buttons: the spots on its way there were none that anybody wanted. */
    goBack: () => moveTo(offered),
    step(direction: Step) {
      const { placing } = state.getState()
      if (placing) leadTo(stepSpot(placing.item, placing, direction, roomState(rows()).expanded))
    },
    /** Leaves everything where it was. */
    stop: () => set({ placing: null, selectedId: null }),
    place: quietly(place),
    turn: quietly(turn),
    putAway: quietly(putAway),
    buy: (item: RoomCatalogueItem) => void buy(item),
  }
}

export type RoomPlay = ReturnType<typeof createRoomPlay>
