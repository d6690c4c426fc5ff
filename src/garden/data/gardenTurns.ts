import { createTurns } from '@/store/turns.ts'

/** Planting, watering, picking and sunshine read before they write: two quick clicks have to take turns. */
export const inGardenTurn = createTurns()

const running = new Map<string, Promise<unknown>>()

/** Who asks again while the same thing is being done gets the answer of the first. */
export function singleFlight<T>(key: string, operation: () => Promise<T>): Promise<T> {
  const known = running.get(key) as Promise<T> | undefined
  if (known) return known
  const call = inGardenTurn(operation).finally(() => running.delete(key))
  running.set(key, call)
  return call
}
