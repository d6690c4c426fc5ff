/*
 * Turns an item id into a purchase. The item is looked up, refused unless it is available, and
 * given to the reward service together with a function that prepares its delivery as a freeze, for
 * the garden or for the room.
 */
import { Refusal } from '@/platform/refusal.ts'
import type { AppendedEntry } from '@/rewards/ledger/ledgerEntry.ts'
import { oneMoreFreeze } from '@/rewards/ledger/purchaseService.ts'
import { streakFreezeId } from '@/rewards/ledger/streakFreezes.ts'
import { secondRoomId } from '@/rewards/reconcile/ownedOnce.ts'
import { rewardService } from '@/rewards/rewardService.ts'
import { landService, type PurchaseOptions } from '../data/landService.ts'
import { roomService } from '../room/roomService.ts'
import { findShopItem, type ShopItem } from './shop.ts'

async function deliveryOf(item: ShopItem, options: PurchaseOptions) {
  if (item.id === streakFreezeId) return oneMoreFreeze()
  if (item.garden) return landService.ownedStatements(item, options)
  if (item.id === secondRoomId && (await roomService.owns(item.id)))
    throw new Refusal('You already have a second room.')
  // Whatever matched no branch above lands in the room, so a new kind of item needs its own
  // branch.
  return [roomService.ownedStatement(item.id)]
}

/** Fails with the sentence to show when something speaks against it. */
export async function buyItem(id: string, options: PurchaseOptions = {}): Promise<AppendedEntry | undefined> {
  const item = findShopItem(id)
  if (!item?.available) throw new Refusal('This reward is not available yet.')
  // Handed over as a function, so the ownership check runs when the service asks for the delivery,
  // not before.
  return rewardService.buy(item, () => deliveryOf(item, options))
}
