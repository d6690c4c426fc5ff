import type { KeyCombo } from '@/settings/settings.ts'

const flags = ['ctrl', 'alt', 'shift', 'meta'] as const

/** Stored combinations come from older versions and backups too, so any flag may be missing. */
export type LooseCombo = Pick<KeyCombo, 'key'> & Partial<KeyCombo>

/** Ctrl+K opens the palette unless the user has given it to a shortcut. */
export const paletteCombo: KeyCombo = { key: 'k', ctrl: true, alt: false, shift: false, meta: false }

export const sameCombo = (
  one: LooseCombo | null | undefined,
  other: LooseCombo | null | undefined,
): boolean =>
  one != null &&
  other != null &&
  one.key.toLowerCase() === other.key.toLowerCase() &&
  flags.every((flag) => Boolean(one[flag]) === Boolean(other[flag]))

type Press = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'altKey' | 'shiftKey' | 'metaKey'>

/** Ctrl means the Control key on every system. */
export const comboOfEvent = ({ key, ctrlKey, altKey, shiftKey, metaKey }: Press): KeyCombo => ({
  key,
  ctrl: ctrlKey,
  alt: altKey,
  shift: shiftKey,
  meta: metaKey,
})

/** Keys whose own name is invisible, long or would be read as the sign between two keys. */
export const keyNames: Readonly<Record<string, string>> = {
  ' ': 'Space',
  '+': 'Plus',
  ArrowUp: 'Up',
  ArrowDown: 'Down',
  ArrowLeft: 'Left',
  ArrowRight: 'Right',
}
const keyName = (key: string): string =>
  Object.hasOwn(keyNames, key) ? keyNames[key]! : key.length === 1 ? key.toUpperCase() : key

/** "Ctrl+B"; empty without a combination. */
export function comboLabel(combo: LooseCombo | null | undefined): string {
  if (!combo) return ''
  const { key, ctrl, alt, shift } = combo
  return [...(ctrl ? ['Ctrl'] : []), ...(alt ? ['Alt'] : []), ...(shift ? ['Shift'] : []), keyName(key)].join(
    '+',
  )
}
