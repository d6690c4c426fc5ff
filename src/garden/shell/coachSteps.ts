/*
 * Keeps a '1' in page storage for each hint name that was finished. Anything else under the key,
 * or nothing at all, counts as not seen.
 */
import { pageStorage, readStored } from '@/platform/pageStorage.ts'

export type CoachStep = { readonly title: string; readonly body: string }

export const cameraCoachSteps: readonly CoachStep[] = [
  {
    title: 'Look around',
    body: 'Drag to turn, right-drag to move. Scroll to zoom. The buttons at the bottom right turn the view in steps, or press Q, E and R.',
  },
]

const storageKey = (id: string) => `game_coach_${id}`

export const wasCoached = (id: string): boolean => readStored(storageKey(id)) === '1'

export function rememberCoached(id: string): void {
  try {
    // Without a storage the optional call does nothing; a write that throws ends in the catch.
    pageStorage()?.setItem(storageKey(id), '1')
  } catch {
    // The hints are then shown once more.
  }
}
