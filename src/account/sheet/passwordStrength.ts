import { MIN_PASSWORD } from '@bridge/account.ts'
import { kindsOf, type Strength } from '../StrengthMeter.tsx'

export const passwordStrengthTexts = [
  `Use ${MIN_PASSWORD} or more characters.`,
  'Good enough. A longer one is stronger.',
  'A good password.',
  'A strong password.',
]

export function passwordStrength(password: string): Strength {
  const kinds = kindsOf(password)
  if (password.length < MIN_PASSWORD) return 0
  if (password.length >= 12 && kinds >= 3) return 3
  return password.length >= 10 && kinds >= 2 ? 2 : 1
}
