let last: Promise<unknown> = Promise.resolve()

/**
 * Whoever writes the ledger waits here for its turn, so that no two of them build on the same last row or spend the
 * same coins. A failure reaches its caller and stops nobody else.
 */
export function runSerialized<T>(task: () => Promise<T>): Promise<T> {
  const outcome = last.then(task)
  last = outcome.catch(() => undefined)
  return outcome
}
