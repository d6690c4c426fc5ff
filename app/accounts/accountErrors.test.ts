import { expect, it } from 'vitest'
import { mapError } from './accountErrors.ts'

it.each([
  [undefined, 'unknown'],
  [new Error('Boom'), 'unknown'],
  [{ status: 0 }, 'offline'],
  [{ name: 'AuthRetryableFetchError', status: 503 }, 'offline'],
  [{ code: 'invalid_credentials', status: 0 }, 'offline'],
  [{ message: 'network: fetch failed, getaddrinfo ENOTFOUND' }, 'offline'],
  [{ code: 'invalid_credentials', status: 400 }, 'invalid_credentials'],
  [{ message: 'Email not confirmed' }, 'email_not_confirmed'],
  [{ code: 'email_exists' }, 'user_exists'],
  [{ message: 'User already registered' }, 'user_exists'],
  [{ code: 'otp_expired', status: 403 }, 'invalid_code'],
  [{ message: 'Password must have at least 10 characters' }, 'weak_password'],
  [{ message: 'New password should be different from the old password.' }, 'same_password'],
  [{ status: 429 }, 'rate_limited'],
  [{ code: 'over_email_send_rate_limit' }, 'rate_limited'],
  [{ message: 'For security purposes, you can only request this after 38 seconds.' }, 'rate_limited'],
  [{ code: 'validation_failed', message: 'Bad email' }, 'invalid_email'],
  [{ message: 'Invalid format\nof email' }, 'invalid_email'],
  [{ code: 'email_address_invalid', message: 'Email address "hotpot@a.b" is invalid' }, 'invalid_email'],
  [{ code: 'email_address_not_authorized', message: 'Email address "hotpot@a.b" cannot be used' }, 'no_mail'],
  [{ code: 'validation_failed', message: 'Bad phone' }, 'unknown'],
])('%o means %s', (error, code) => {
  expect(mapError(error)).toBe(code)
})
