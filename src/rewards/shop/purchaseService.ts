/*
 * Buys an item of the shop with coins. The checks come first, then the statements that hand the
 * item over are prepared, and last the appender writes them together with a negative ledger row.
 * Refusals are thrown before that write, so they leave the ledger as it was.
 */
import type { Statement } from '@bridge/appBridge.ts'
import { dayKey } from '@/dates/dates.ts'
import { gardenService } from '@/garden/gardenService.ts'
import { roomService } from '@/garden/room/roomService.ts'
import { newId } from '@/platform/index.ts'
import { Refusal } from '@/platform/refusal.ts'
import type { AppendedEntry } from '../ledger/ledgerEntry.ts'
import { openLedgerAppender, readTotals } from '../ledger/ledgerService.ts'
import { getRewardMeta, rewardMetaStatement } from '../ledger/rewardMetaService.ts'
import { defaultFreezes, type StreakFreezes } from '../ledger/streakFreezes.ts'
import { rewardRules } from '../rules/rewardRules.ts'
import { secondRoomId } from './ownedOnce.ts'
import { findShopItem, streakFreezeId, type ShopItem } from './shop.ts'

export type PurchaseOptions = Parameters<typeof gardenService.ownedStatements>[1]

/**
 * Only prepares the statement; the count grows when the purchase is written.
 */
async function oneMoreFreeze(): Promise<Statement> {
  // Stored fields win over the defaults, which fill in whatever is not stored yet.
  const freezes = { ...defaultFreezes, ...(await getRewardMeta<Partial<StreakFreezes>>('freezes')) }
  const { maxHeld } = rewardRules.freeze
  if (freezes.held >= maxHeld) throw new Refusal(`You can hold up to ${maxHeld} freezes.`)
  return rewardMetaStatement('freezes', { ...freezes, held: freezes.held + 1 })
}

/** What hands the thing over. */
async function deliveryOf(item: ShopItem, options: PurchaseOptions): Promise<readonly Statement[]> {
  // An item that is no freeze and belongs to neither room nor garden needs no delivery; only its
  // payment is written.
  if (item.id === streakFreezeId) return [await oneMoreFreeze()]
  if (item.room) return [roomService.ownedStatement(item.id)]
  return item.garden ? gardenService.ownedStatements(item, options) : []
}

/**
 * Payment and delivery are written in one piece, so that no failure takes the coins and keeps the thing. Fails with the
 * sentence to show when something speaks against it. Always called through `runSerialized`.
 */
export async function buyItem(id: string, options: PurchaseOptions = {}): Promise<AppendedEntry | undefined> {
  const item = findShopItem(id)
  if (!item?.available) throw new Refusal('This reward is not available yet.')
  if (item.garden) await gardenService.validatePurchase(item, options)
  if (id === secondRoomId && (await roomService.owns(id)))
    throw new Refusal('You already have a second room.')
  // Holds only while no other purchase runs between this reading and the write, hence the need for
  // the queue. A balance equal to the price is enough.
  if ((await readTotals()).balance < item.price) throw new Refusal('Not enough coins yet.')

  // Comes before the payment, as a full stock of freezes is refused only here. The fresh id in
  // `source_id` then lets the same item be bought again as a row of its own.
  const delivery = await deliveryOf(item, options)
  const appender = await openLedgerAppender()
  const [spent] = await appender.appendTogether(
    [
      {
        day: dayKey(),
        source: 'spend',
        source_id: `${id}:${newId()}`,
        coins: -item.price,
        note: `Bought: ${item.name}`,
        meta: { item: id },
      },
    ],
    delivery,
  )
  return spent
}
