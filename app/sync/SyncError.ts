export type SyncErrorCode = 'offline' | 'auth' | 'unreachable' | 'other'

const MESSAGES: Readonly<Record<SyncErrorCode, string>> = {
  offline: "You're offline. Changes are saved on this PC and will sync when you're back online.",
  auth: 'Your sign-in has expired. Please sign in again to keep syncing.',
  unreachable: "Can't reach the cloud right now (it may be paused). Your data is safe on this PC.",
  other: 'Sync ran into a problem. Your data is safe on this PC; we will try again.',
}

/** What the backend's client tells of a failure. */
export type BackendError = {
  readonly message?: unknown
  readonly code?: unknown
  readonly status?: unknown
  readonly statusCode?: unknown
  readonly details?: unknown
}

/** A failure as the user hears of it. The backend's own words stay in `raw`: they may quote private rows. */
export class SyncError extends Error {
  readonly raw: string
  /** The database's own class of failure, such as "23502". */
  readonly backendCode: string

  constructor(
    readonly code: SyncErrorCode,
    message: string = code,
    { cause, raw = '', backendCode = '' }: { cause?: Error; raw?: string; backendCode?: string } = {},
  ) {
    super(message, cause && { cause })
    this.name = 'SyncError'
    this.raw = raw
    this.backendCode = backendCode
  }
}

const offlineWords = [
  'failed to fetch',
  'fetch failed',
  'network',
  'enotfound',
  'econnrefused',
  'etimedout',
  'econnreset',
  'getaddrinfo',
  'socket',
  'offline',
  'err_internet',
]
const authWords = ['jwt', 'not authenticated', 'invalid refresh', 'refresh token', 'auth session missing']
const restingWords = ['paused', 'unreachable', 'bad gateway', 'service unavailable', 'gateway time']
const restingStatuses = [502, 503, 504, 520, 521, 522, 523, 524, 540]

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

function codeOf(text: string, backendCode: string, status: number | null): SyncErrorCode {
  const says = (words: readonly string[]) => words.some((word) => text.includes(word))
  if (says(offlineWords) || status === 0) return 'offline'
  if (status === 401 || status === 403 || ['PGRST301', 'PGRST303'].includes(backendCode) || says(authWords))
    return 'auth'
  const isPage = text.startsWith('<!doctype') || text.startsWith('<html')
  if (restingStatuses.includes(status ?? -1) || says(restingWords) || isPage) return 'unreachable'
  return 'other'
}

/** Turns anything that the client or the network threw into a failure with words for the user. */
export function mapCloudError(thrown: unknown): SyncError {
  if (thrown instanceof SyncError) return thrown
  const error: BackendError = typeof thrown === 'object' && thrown !== null ? thrown : {}
  const message = textOf(error.message ?? thrown)
  const status = error.status ?? error.statusCode
  const backendCode = String(error.code ?? '')
  const code = codeOf(
    message.trim().toLowerCase(),
    backendCode,
    status === undefined || status === null ? null : Number(status),
  )
  return new SyncError(code, MESSAGES[code], {
    ...(thrown instanceof Error && { cause: thrown }),
    raw: [message, textOf(error.details)].join(' ').trim(),
    backendCode,
  })
}
