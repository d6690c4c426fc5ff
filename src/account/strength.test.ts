/*
 * Rates the same texts on both the password and the passphrase scale, so a row shows where the two
 * disagree: 'marigoldsday' earns 1 as a password but 2 as a passphrase.
 */
import { expect, it } from 'vitest'
import { passphraseStrength } from './settings/passphrase.ts'
import { passwordStrength } from './sheet/passwordStrength.ts'

it.each([
  ['marigol', 0, 0],
  ['marigold', 1, 1],
  ['Marigol4', 1, 2],
  ['marigolds4', 2, 1],
  ['Marigolds-4', 2, 2],
  ['Marigolds482', 3, 2],
  ['marigoldsday', 1, 2],
  ['one tall marigo', 2, 3],
  ['marigoldmarigoldmari', 1, 3],
])('rates "%s" as a password %d and as a passphrase %d', (text, password, passphrase) => {
  expect([passwordStrength(text), passphraseStrength(text)]).toEqual([password, passphrase])
})
