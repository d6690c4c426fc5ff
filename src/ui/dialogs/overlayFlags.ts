import { useSyncExternalStore } from 'react'

/** A page-wide yes or no that other overlays wait for. */
function createFlag() {
  let value = false
  const listeners = new Set<() => void>()
  const subscribe = (listener: () => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  const get = () => value
  return {
    get,
    set(next: unknown): void {
      if (Boolean(next) === value) return
      value = !value
      for (const listener of listeners) listener()
    },
    use: () => useSyncExternalStore(subscribe, get),
  }
}

const arrival = createFlag()
const tour = createFlag()

/** The start-of-day screen is up. */
export const setArrivalOpen = arrival.set
export const useArrivalOpen = arrival.use
/** The welcome screen or the guided tour is up. */
export const setTourOpen = tour.set
export const useTourOpen = tour.use
export const isTourOpen = tour.get
