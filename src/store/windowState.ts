import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { onSyncApplied } from '@/platform/index.ts'

type Change<T> = (next: T | ((current: T) => T)) => void

/**
 * What a part of a screen holds until the window closes, so that half a sentence outlives a look at another page. It is
 * kept in memory alone: page storage would write the user's words readable to the disk. Read and changed like `useState`,
 * also by what ends after its screen has gone.
 */
export function windowState<T>(
  initial: T,
): (() => readonly [T, Change<T>]) & { readonly change: Change<T>; readonly get: () => T } {
  const store = createStore<{ readonly value: T }>(() => ({ value: initial }))
  const change: Change<T> = (next) =>
    store.setState(({ value }) => ({
      value: typeof next === 'function' ? (next as (current: T) => T)(value) : next,
    }))
  // It goes with the data of its user.
  onSyncApplied((tables) => tables.includes('*') && change(initial))
  const get = () => store.getState().value
  return Object.assign(() => [useStore(store, ({ value }) => value), change] as const, { change, get })
}
