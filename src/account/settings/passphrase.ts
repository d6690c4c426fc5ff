import { kindsOf, type Strength } from '../StrengthMeter.tsx'

export const MIN_PASSPHRASE = 8

export const passphraseStrengthTexts = [
  `Use ${MIN_PASSPHRASE} or more characters.`,
  'Good enough. A longer one is stronger.',
  'A good passphrase.',
  'A strong passphrase.',
]

/** Length counts most: a few words are easier to keep in mind than signs. */
export function passphraseStrength(passphrase: string): Strength {
  const { length } = passphrase
  if (length < MIN_PASSPHRASE) return 0
  const kinds = kindsOf(passphrase)
  const words = passphrase.trim().split(/\s+/).length
  if (length >= 20 || (length >= 16 && kinds >= 3) || (length >= 14 && words >= 3)) return 3
  return length >= 12 || kinds >= 3 ? 2 : 1
}

/** In the words of this form; other failures bring their own. */
export const passphraseErrors: Readonly<Record<string, string>> = {
  wrong_passphrase: "That passphrase doesn't match the one you set on another device.",
  weak_passphrase: `Use at least ${MIN_PASSPHRASE} characters for your diary passphrase.`,
  mismatch: 'The two passphrases are not the same.',
  offline: "You're offline. Connect and try again; your diary is safe on this PC.",
}
