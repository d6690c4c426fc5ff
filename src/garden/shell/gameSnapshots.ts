import { useSyncExternalStore } from 'react'
import { pageStorage, readStored } from '@/platform/pageStorage.ts'

export type GameId = 'room' | 'garden'

const pictureWidth = 480
const storageKey = (game: GameId) => `game_snapshot_${game}`

const listeners = new Set<() => void>()

/** Keeps a small picture of a game for its card. False, and the last picture stays, when it can't be kept. */
export async function saveGameSnapshot(game: GameId, picture: string | null | undefined): Promise<boolean> {
  if (!picture) return false
  try {
    const image = new Image()
    image.src = picture
    await image.decode()
    const canvas = document.createElement('canvas')
    canvas.width = pictureWidth
    canvas.height = Math.max(1, Math.round((image.naturalHeight / image.naturalWidth) * pictureWidth))
    canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height)
    // Past the warning that storage is full: nobody misses this picture.
    pageStorage()!.setItem(storageKey(game), canvas.toDataURL('image/jpeg', 0.7))
    for (const listener of listeners) listener()
    return true
  } catch {
    return false
  }
}

/** A JPEG data address. */
export const loadGameSnapshot = (game: GameId): string | null => readStored(storageKey(game))

function subscribe(onChange: () => void): () => void {
  listeners.add(onChange)
  return () => void listeners.delete(onChange)
}

/** The picture, which is still being made when the game has just been left. */
export const useGameSnapshot = (game: GameId): string | null =>
  useSyncExternalStore(subscribe, () => loadGameSnapshot(game))
