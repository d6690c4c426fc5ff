import type { AccountStatus } from './status.ts'

/** What an address, a password and a code must look like, before anybody is asked. Lengths count UTF-16 units. */

export const MIN_PASSWORD = 8
/** Digits of an e-mailed code. */
export const CODE_LENGTH = 6

export const looksLikeEmail = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text.trim())

type SentCode = { readonly resendSeconds: number }
type Signed = { readonly status: AccountStatus }

/** Every request of the accounts group and what a good answer holds. */
export type AuthAnswers = {
  signUp: SentCode & { readonly email: string }
  verifySignup: Signed
  resendSignup: SentCode
  signIn: Signed
  forgot: SentCode & { readonly email: string }
  /** Nobody is signed in before there is a new password. */
  verifyRecovery: object
  setNewPassword: Signed
  signOut: Signed
}
export type AuthOperation = keyof AuthAnswers

export const authOperations: readonly AuthOperation[] = [
  'signUp',
  'verifySignup',
  'resendSignup',
  'signIn',
  'forgot',
  'verifyRecovery',
  'setNewPassword',
  'signOut',
]
