/** The usual parsers of stored values: the value when it is sound, else undefined. */
import { isRecord } from '@/platform/pageStorage.ts'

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

/**
 * What is stored, in the shape of `usual`: at any depth, a member that is missing or of another type takes its default.
 * Members that `usual` does not know stay, for the newer version that wrote them.
 */
export function shapedLike<T>(usual: T, stored: unknown): T {
  if (isRecord(usual) && isRecord(stored)) {
    const members = Object.entries(usual).map(([name, member]) => [name, shapedLike(member, stored[name])])
    return { ...stored, ...Object.fromEntries(members) } as T
  }
  if (Array.isArray(usual) && Array.isArray(stored))
    return stored.filter((entry) => usual.length === 0 || typeof entry === typeof usual[0]) as T
  return typeof usual !== 'object' && typeof stored === typeof usual ? (stored as T) : usual
}
