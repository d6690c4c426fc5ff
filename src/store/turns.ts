/**
 * A queue, or mutex, for work that reads before it writes: each piece starts when the one before it has ended. A failure
 * reaches its caller and stops nobody else. Work must not wait for more work in the same queue.
 */
export function createTurns(): <T>(work: () => Promise<T>) => Promise<T> {
  let last: Promise<unknown> = Promise.resolve()
  return (work) => {
    const outcome = last.then(work)
    last = outcome.catch(() => undefined)
    return outcome
  }
}
