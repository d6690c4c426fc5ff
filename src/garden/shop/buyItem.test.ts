/*
 * Tries purchases against a database opened before each test, and compares balances after refusals
 * and failures. Coins come in through the ledger, and the balance is read back from the reward
 * service. Row counts show whether the goods arrived along with the payment.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openLedgerAppender } from '@/rewards/ledger/ledgerService.ts'
import { getRewardMeta } from '@/rewards/ledger/rewardMetaService.ts'
import type { StreakFreezes } from '@/rewards/ledger/streakFreezes.ts'
import { rewardService } from '@/rewards/rewardService.ts'
import { openPageDatabase, type PageDatabase } from '../../../tests/pageDatabase.ts'
import { buyItem } from './buyItem.ts'

let database: PageDatabase
beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  database = await openPageDatabase()
})

const give = async (coins: number) =>
  (await openLedgerAppender()).append({
    day: '2026-01-01',
    source: 'quest',
    source_id: `gift-${coins}`,
    coins,
  })
const balance = async () => (await rewardService.getState()).balance
/**
 * The table name goes into the SQL as it stands, so pass only fixed names.
 */
const count = async (table: string) =>
  (await database.query<{ n: number }>(`SELECT count(*) AS n FROM ${table}`))[0]!.n

// Each row is refused for another reason: not for sale, no place chosen for the land, and one coin
// short of the 45 for a freeze.
test.each([
  ['stickers-cats', 1000, 'This reward is not available yet.'],
  ['garden-land-1', 1000, 'Pick a signpost next to your garden.'],
  ['streak-freeze', 44, 'Not enough coins yet.'],
])('%s with %s coins: %s', async (id, coins, message) => {
  await give(coins)
  await expect(buyItem(id)).rejects.toThrow(message)
  expect(await balance()).toBe(coins)
})

test('two quick clicks buy twice only if there are coins for both', async () => {
  await give(100)
  // Both calls start before either has ended. The first lamp leaves 100 - 70 = 30 coins, too few
  // for a second.
  const bought = await Promise.allSettled([buyItem('room-lamp'), buyItem('room-lamp')])
  expect(bought.map(({ status }) => status)).toEqual(['fulfilled', 'rejected'])
  expect([await balance(), await count('room_items')]).toEqual([30, 1])
})

test('what cannot be handed over is not paid for', async () => {
  await give(1000)
  // Reads still work and only writes to these tables fail, so the purchase breaks at the delivery.
  const stop = database.failWhen(
    (sql) => /room_items|garden_seeds|reward_meta/.test(sql) && !sql.startsWith('SELECT'),
  )
  for (const id of ['room-lamp', 'garden-sunflower', 'streak-freeze'])
    await expect(buyItem(id)).rejects.toThrow()
  stop()
  expect(await balance()).toBe(1000)
  // The same purchase goes through once writes work again: 1000 - 30 = 970.
  await buyItem('garden-sunflower')
  expect([await balance(), await count('garden_seeds')]).toEqual([970, 1])
})

test('no more than two freezes and one second room can be held', async () => {
  await give(5000)
  await buyItem('streak-freeze')
  // One purchase already brings the number held to 2, so the next is refused.
  await expect(buyItem('streak-freeze')).rejects.toThrow('You can hold up to 2 freezes.')
  expect(await getRewardMeta<StreakFreezes>('freezes')).toMatchObject({ held: 2 })
  await buyItem('room-second')
  await expect(buyItem('room-second')).rejects.toThrow('You already have a second room.')
  expect(await balance()).toBe(5000 - 45 - 900)
})
