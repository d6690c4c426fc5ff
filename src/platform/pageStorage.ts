/** Page storage that never throws: it can be missing, refused or full. All windows of the application share it. */
import type { Unsubscribe } from '@bridge/appBridge.ts'

export { isRecord } from '@bridge/isRecord.ts'

export type TextStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>

export function pageStorage(): TextStorage | undefined {
  try {
    return typeof window === 'undefined' ? undefined : window.localStorage
  } catch {
    return undefined
  }
}

export function readStored(key: string): string | null {
  try {
    return pageStorage()?.getItem(key) ?? null
  } catch {
    return null
  }
}

/** False when the text could not be kept. */
export function writeStored(key: string, text: string): boolean {
  const storage = pageStorage()
  return storage !== undefined && writeTo(storage, key, text)
}

/**
 * Room for small values once storage is full, so that a running session and what happens to it stay written down. The
 * large value that did not fit must not use it up.
 */
const spareRoom = { key: 'spare-room', size: 8000, mostGrowth: 500 } as const

export function keepSpareRoom(): void {
  try {
    const storage = pageStorage()
    if (storage?.getItem(spareRoom.key) === null) storage.setItem(spareRoom.key, '.'.repeat(spareRoom.size))
  } catch {
    // Full already.
  }
}

const refusalListeners = new Set<() => void>()

/** Hears of each text that found no room: what was changed will be gone after the next start. */
export function onStorageFull(listener: () => void): Unsubscribe {
  refusalListeners.add(listener)
  return () => void refusalListeners.delete(listener)
}

export function writeTo(storage: TextStorage, key: string, text: string): boolean {
  try {
    storage.setItem(key, text)
    return true
  } catch (error) {
    if (usesSpareRoom(storage, key, text)) return true
    console.error(`Could not keep "${key}" in page storage:`, error)
    for (const listener of refusalListeners) listener()
    return false
  }
}

function usesSpareRoom(storage: TextStorage, key: string, text: string): boolean {
  try {
    const growth = text.length - (storage.getItem(key)?.length ?? -key.length)
    const spare = storage.getItem(spareRoom.key)
    if (spare === null || growth > spareRoom.mostGrowth) return false
    storage.setItem(spareRoom.key, spare.slice(growth))
    storage.setItem(key, text)
    return true
  } catch {
    return false
  }
}

export function removeStored(key: string): void {
  try {
    pageStorage()?.removeItem(key)
  } catch {
    // Storage that refuses a removal holds nothing that could be read either.
  }
}

/** The parsed value, or undefined when it is missing or not JSON. */
export function readStoredJson(key: string): unknown {
  return parseJson(readStored(key))
}

export function parseJson(text: string | null | undefined): unknown {
  if (!text) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
