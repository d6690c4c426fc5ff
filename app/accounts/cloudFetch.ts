/** A request that hangs would hold up all that wait for it. */
const TIME_LIMIT_MS = 60_000
/** Stands in the failure of such a request. */
export const OUT_OF_TIME = 'no answer in time'

/** The word "network" tells the callers that this is no answer of the server. */
const noAnswer = (reason: string) => new TypeError(`network: ${reason}`)

const reasonOf = (error: unknown): string => {
  if (!(error instanceof Error)) return String(error)
  return error.cause instanceof Error ? `${error.message}, ${error.cause.message}` : error.message
}

/**
 * `fetch` for the client of the hosted project, which draws hasty conclusions from some answers:
 * a failing server would sign the person out, and a wrong clock would make each session look stale or for ever fresh.
 */
export async function cloudFetch(input: RequestInfo | URL, init: RequestInit = {}): Promise<Response> {
  const limit = AbortSignal.timeout(TIME_LIMIT_MS)
  const signal = init.signal ? AbortSignal.any([init.signal, limit]) : limit
  const response = await fetch(input, { ...init, signal }).catch((error: unknown) => {
    throw noAnswer(limit.aborted ? OUT_OF_TIME : reasonOf(error))
  })
  const { pathname, searchParams } = new URL(input instanceof Request ? input.url : input)
  if (!pathname.includes('/auth/v1/')) return response
  const isRefresh = searchParams.get('grant_type') === 'refresh_token'
  if (isRefresh && (response.status === 429 || response.status >= 500))
    throw noAnswer(`the account server answers ${response.status}`)
  return response.ok ? withoutServerTime(response) : response
}

/** Without the server's idea of when a session ends, the client counts its seconds from now on this PC's clock. */
async function withoutServerTime(response: Response): Promise<Response> {
  const answer = (await response
    .clone()
    .json()
    .catch(() => null)) as Record<string, unknown> | null
  if (!answer?.expires_in) return response
  const { expires_at: _, ...session } = answer
  return Response.json(session, { status: response.status })
}
