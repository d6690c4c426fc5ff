/** Days of earning at this pace; undefined without a pace. */
export function daysToAfford(price: number, balance: number, pace?: number | null): number | undefined {
  const missing = price - balance
  if (missing <= 0) return 0
  return pace ? Math.ceil(missing / pace) : undefined
}

type Priced = { readonly name: string; readonly price: number }
export type SavingsTarget<Item extends Priced = Priced> = {
  readonly item: Item
  /** The saved share of the price, 0 to 1. */
  readonly ratio: number
  readonly days: number | undefined
}

/** The cheapest thing that the balance does not reach yet. */
export function savingsTarget<Item extends Priced>(
  items: readonly Item[],
  balance: number,
  pace?: number | null,
): SavingsTarget<Item> | undefined {
  const [item] = items.filter(({ price }) => price > balance).sort((a, b) => a.price - b.price)
  if (!item) return undefined
  return {
    item,
    ratio: Math.min(1, Math.max(0, balance / item.price)),
    days: daysToAfford(item.price, balance, pace),
  }
}
