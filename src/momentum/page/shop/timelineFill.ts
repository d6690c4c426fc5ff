/** How far a balance reaches along stops that stand evenly on a line, 0 to 1. The prices rise. */
export function timelineFill(prices: readonly number[], balance: number): number {
  const next = prices.findIndex((price) => price > balance)
  if (next === 0) return 0
  if (next < 0) return 1
  const [from, to] = [prices[next - 1]!, prices[next]!]
  const between = (balance - from) / Math.max(1, to - from)
  return Math.min(1, Math.max(0, (next - 1 + between) / (prices.length - 1)))
}
