import { OUT_OF_TIME } from '../accounts/cloudFetch.ts'

export type SyncErrorCode = 'offline' | 'auth' | 'unreachable' | 'other'

export const MESSAGES: Readonly<Record<SyncErrorCode, string>> = {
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
  /** Of the HTTP answer, where there was one. */
  readonly status: number | null

  constructor(
    readonly code: SyncErrorCode,
    message: string = code,
    {
      cause,
      raw = '',
      backendCode = '',
      status = null,
    }: { cause?: Error; raw?: string; backendCode?: string; status?: number | null } = {},
  ) {
    super(message, cause && { cause })
    this.name = 'SyncError'
    this.raw = raw
    this.backendCode = backendCode
    this.status = status
  }
}

const TOO_LARGE = 413

/** Too large, or of PostgreSQL's classes of errors that come from the values: sending it again changes nothing. */
export const isRefusal = (error: unknown): error is SyncError =>
  error instanceof SyncError &&
  error.code === 'other' &&
  (error.status === TOO_LARGE || /^2[23]/.test(error.backendCode))

/** The database, a gateway before it or this PC has given up waiting. */
export const isTimeOut = ({ backendCode, status, raw }: SyncError): boolean =>
  backendCode === '57014' || [408, 504, 524].includes(status ?? 0) || raw.includes(OUT_OF_TIME)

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
  // Comes as an error page too.
  if (status === TOO_LARGE) return 'other'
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
  const told = error.status ?? error.statusCode
  const status = told === undefined || told === null ? null : Number(told)
  const backendCode = String(error.code ?? '')
  const code = codeOf(message.trim().toLowerCase(), backendCode, status)
  return new SyncError(code, MESSAGES[code], {
    ...(thrown instanceof Error && { cause: thrown }),
    raw: [message, textOf(error.details)].join(' ').trim(),
    backendCode,
    status,
  })
}
