/** The usual parsers of stored values: the value when it is sound, else undefined. */

export const flag = (stored: unknown): boolean | undefined =>
  typeof stored === 'boolean' ? stored : undefined

export const text = (stored: unknown): string | undefined => (typeof stored === 'string' ? stored : undefined)

export const oneOf =
  <const T extends string | null>(...choices: readonly T[]) =>
  (stored: unknown): T | undefined =>
    choices.find((choice) => choice === stored)

/** Entries that are not sound are left out. */
export const listOf =
  <T>(isEntry: (entry: unknown) => entry is T) =>
  (stored: unknown): readonly T[] | undefined =>
    Array.isArray(stored) ? stored.filter(isEntry) : undefined

export const textList = listOf((entry) => typeof entry === 'string')
