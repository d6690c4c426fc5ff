import type { Statement } from '@bridge/appBridge.ts'
import { dayKey } from '@/dates/dates.ts'
import { newId } from '@/platform/index.ts'
import { Refusal } from '@/platform/refusal.ts'
import { rewardRules } from '../rules/rewardRules.ts'
import type { AppendedEntry } from './ledgerEntry.ts'
import { openLedgerAppender, readTotals } from './ledgerService.ts'
import { getRewardMeta, rewardMetaStatement } from './rewardMetaService.ts'
import { defaultFreezes, type StreakFreezes } from './streakFreezes.ts'

/** `price` is in coins. */
export type Ware = { readonly id: string; readonly name: string; readonly price: number }

/** Answers what hands the thing over, or refuses with the sentence to show. */
export type Delivery = () => Promise<readonly Statement[]>

export const oneMoreFreeze: Delivery = async () => {
  const freezes = { ...defaultFreezes, ...(await getRewardMeta<Partial<StreakFreezes>>('freezes')) }
  const { maxHeld } = rewardRules.freeze
  if (freezes.held >= maxHeld) throw new Refusal(`You can hold up to ${maxHeld} freezes.`)
  return [rewardMetaStatement('freezes', { ...freezes, held: freezes.held + 1 })]
}

/**
 * Payment and delivery are written in one piece, so that no failure takes the coins and keeps the thing. Always called
 * through `runSerialized`.
 */
export async function payFor(
  { id, name, price }: Ware,
  deliver: Delivery,
): Promise<AppendedEntry | undefined> {
  const delivery = await deliver()
  if ((await readTotals()).balance < price) throw new Refusal('Not enough coins yet.')
  const appender = await openLedgerAppender()
  const [spent] = await appender.appendTogether(
    [
      {
        day: dayKey(),
        source: 'spend',
        source_id: `${id}:${newId()}`,
        coins: -price,
        note: `Bought: ${name}`,
        meta: { item: id },
      },
    ],
    delivery,
  )
  return spent
}
