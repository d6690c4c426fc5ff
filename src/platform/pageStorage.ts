/** Page storage that never throws: it can be missing, refused or full. All windows of the application share it. */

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
  try {
    const storage = pageStorage()
    storage?.setItem(key, text)
    return storage !== undefined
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

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
