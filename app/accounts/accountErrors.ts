import type { ServiceFailure } from '@bridge/status.ts'
import { MIN_PASSWORD } from '@bridge/account.ts'

const MESSAGES = {
  invalid_credentials: 'That email and password do not match. Check them and try again.',
  email_not_confirmed: 'This email has not been confirmed yet. We can send you a new code.',
  user_exists: 'There is already an account with this email. Sign in instead?',
  invalid_code: 'That code is not right, or it has expired. Check it or ask for a new one.',
  weak_password: `Use at least ${MIN_PASSWORD} characters for your password.`,
  same_password: 'Choose a password you have not used on this account before.',
  rate_limited: 'Too many tries for now. Please wait a minute and try again.',
  offline: "You're offline. Your data is safe on this PC; sign in when you're connected.",
  invalid_email: 'That does not look like an email address.',
  no_mail: "This cloud can't send mail to that address yet: it needs a mail server of its own.",
  unavailable: 'Accounts are not available right now. Your data is safe on this PC.',
  unknown: 'Something went wrong. Please try again in a moment.',
} as const

export type AccountErrorCode = keyof typeof MESSAGES

export const fail = (code: AccountErrorCode): ServiceFailure => ({
  ok: false,
  error: { code, message: MESSAGES[code] },
})

type Failure = {
  readonly name: string
  readonly code: string
  readonly message: string
  /** 0 for a request that never reached the server, undefined when nothing is known. */
  readonly status: number | undefined
}

const NO_NETWORK =
  /failed to fetch|fetch failed|network|enotfound|econnrefused|etimedout|econnreset|getaddrinfo/

/** The first rule that holds gives the code. */
const RULES: readonly (readonly [AccountErrorCode, (failure: Failure) => boolean])[] = [
  [
    'offline',
    ({ name, status, message }) =>
      name === 'AuthRetryableFetchError' || status === 0 || NO_NETWORK.test(message),
  ],
  // Their messages hold the address, and with it perhaps the words of a rule below.
  ['invalid_email', ({ code }) => code === 'email_address_invalid'],
  ['no_mail', ({ code }) => code === 'email_address_not_authorized'],
  [
    'invalid_credentials',
    ({ code, message }) => code === 'invalid_credentials' || message.includes('invalid login credentials'),
  ],
  [
    'email_not_confirmed',
    ({ code, message }) => code === 'email_not_confirmed' || message.includes('email not confirmed'),
  ],
  [
    'user_exists',
    ({ code, message }) =>
      code === 'user_already_exists' || code === 'email_exists' || /already (been )?registered/.test(message),
  ],
  [
    'invalid_code',
    ({ code, message }) =>
      code === 'otp_expired' ||
      code === 'otp_disabled' ||
      /token has expired|invalid token|otp/.test(message),
  ],
  // Before the next one, whose words its message also holds.
  [
    'same_password',
    ({ code, message }) => code === 'same_password' || message.includes('different from the old password'),
  ],
  [
    'weak_password',
    ({ code, message }) =>
      code === 'weak_password' || /password should be|at least \d+ characters/.test(message),
  ],
  [
    'rate_limited',
    ({ code, message, status }) =>
      code.includes('rate_limit') ||
      status === 429 ||
      /rate limit|too many|only request this after/.test(message),
  ],
  [
    'invalid_email',
    ({ code, message }) =>
      (code === 'validation_failed' && message.includes('email')) ||
      /invalid.*email|unable to validate email/s.test(message),
  ],
]

/** What an error of the account server, or anything thrown on the way there, means to the person. */
export function mapError(error: unknown): AccountErrorCode {
  if (!error) return 'unknown'
  const { name, code, message, status } = error as Record<string, unknown>
  const text = (value: unknown) => (value === undefined || value === null ? '' : String(value))
  const failure: Failure = {
    name: text(name),
    code: text(code),
    message: text(message).toLowerCase(),
    status: status === undefined || status === null ? undefined : Number(status),
  }
  return RULES.find(([, holds]) => holds(failure))?.[0] ?? 'unknown'
}
