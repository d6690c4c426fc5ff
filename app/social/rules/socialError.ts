export const MESSAGES = {
  offline: "You're offline. Your grove will refresh when you're back. Everything else works as usual.",
  auth: 'Your sign-in has expired. Please sign in again to use Grove.',
  not_signed_in: 'Grove needs a free account. Sign in or create one to use it.',
  needs_profile: 'Choose how friends see you first.',
  not_found: 'No one has that code. Codes change when people rotate them; ask for a fresh one.',
  not_allowed: 'That is not allowed.',
  rate_limited: 'That is a lot at once. Please try again a little later.',
  limit: 'That is the most Grove allows for now.',
  unavailable: "Can't reach the cloud right now. Your data is safe on this PC.",
  unknown: 'Grove ran into a problem. Your data is safe on this PC; we will try again.',
} as const

export type SocialErrorCode = keyof typeof MESSAGES
export const ERROR_CODES = Object.keys(MESSAGES) as readonly SocialErrorCode[]

const isCode = (value: unknown): value is SocialErrorCode => ERROR_CODES.some((code) => code === value)

/** The one error that Grove's code of the main process fails with. Its message is the sentence to show. */
export class SocialError extends Error {
  override readonly name = 'SocialError'
  readonly code: SocialErrorCode

  constructor(code: string, message?: string, cause?: unknown) {
    super(message ?? (isCode(code) ? MESSAGES[code] : code), cause === undefined ? undefined : { cause })
    this.code = isCode(code) ? code : 'unknown'
  }
}

/** What the backend raises as a bare word. */
const refusals = ERROR_CODES.filter(
  (code) => !['offline', 'auth', 'unavailable', 'unknown'].includes(code),
).map((code) => [code, new RegExp(`\\b${code}\\b`)] as const)

const syncKinds: Readonly<Record<string, SocialErrorCode>> = {
  offline: 'offline',
  auth: 'auth',
  unreachable: 'unavailable',
}

const textPatterns: readonly (readonly [RegExp, SocialErrorCode])[] = [
  [
    /failed to fetch|fetch failed|network|enotfound|econnrefused|etimedout|econnreset|getaddrinfo|socket|offline/,
    'offline',
  ],
  [/jwt|not authenticated|refresh token|auth session missing/, 'auth'],
  [/paused|unreachable|bad gateway|service unavailable|gateway time/, 'unavailable'],
]

type Thrown = {
  readonly name?: unknown
  readonly code?: unknown
  readonly raw?: unknown
  readonly message?: unknown
}

function codeOf(thrown: unknown): SocialErrorCode {
  const { name, code, raw, message } = (typeof thrown === 'object' && thrown !== null ? thrown : {}) as Thrown
  const text = String(raw || message || thrown).toLowerCase()
  // A refusal keeps its meaning, whatever the transport took the failure for.
  const refusal = refusals.find(([, word]) => word.test(text))
  if (refusal) return refusal[0]
  const kind = name === 'SyncError' ? syncKinds[String(code)] : undefined
  return kind ?? textPatterns.find(([pattern]) => pattern.test(text))?.[1] ?? 'unknown'
}

export const mapSocialError = (thrown: unknown): SocialError =>
  thrown instanceof SocialError ? thrown : new SocialError(codeOf(thrown), undefined, thrown)

/** Worth another try later; anything else is refused for good. */
export const isTransient = ({ code }: SocialError): boolean =>
  ['offline', 'auth', 'unavailable', 'rate_limited', 'unknown'].includes(code)

export function toError(thrown: unknown): { readonly code: SocialErrorCode; readonly message: string } {
  const { code, message } = mapSocialError(thrown)
  return { code, message }
}
