import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'

/** A page-wide yes or no that other overlays wait for. */
function createFlag() {
  const flag = createStore(() => false)
  return {
    get: flag.getState,
    set: (next: unknown) => flag.setState(Boolean(next)),
    use: () => useStore(flag),
  }
}

const arrival = createFlag()
const tour = createFlag()
const sessionEnd = createFlag()

/** The start-of-day screen is up. */
export const setArrivalOpen = arrival.set
export const useArrivalOpen = arrival.use
/** The welcome screen or the guided tour is up. */
export const setTourOpen = tour.set
export const useTourOpen = tour.use
export const isTourOpen = tour.get
/** What a session was and what can follow stands before the user; not once that is folded away. */
export const setSessionEndOpen = sessionEnd.set
export const useSessionEndOpen = sessionEnd.use
