/**
 * A request that hangs would hold up all that wait for it. What counts is the silence: on a slow line a long answer may
 * take its time.
 */
const SILENCE_MS = 60_000
/** Nobody hears how far a long request has come, so it is given the time that a very slow line needs. */
const BYTES_SENT_PER_MS = 16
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
export async function cloudFetch(
  input: RequestInfo | URL,
  init: RequestInit = {},
  silence = SILENCE_MS,
): Promise<Response> {
  const response = await wholeAnswer(input, init, silence).catch((error: unknown) => {
    throw noAnswer(reasonOf(error))
  })
  const { pathname, searchParams } = new URL(input instanceof Request ? input.url : input)
  if (!pathname.includes('/auth/v1/')) return response
  const isRefresh = searchParams.get('grant_type') === 'refresh_token'
  if (isRefresh && (response.status === 429 || response.status >= 500))
    throw noAnswer(`the account server answers ${response.status}`)
  return response.ok ? withoutServerTime(response) : response
}

async function wholeAnswer(input: RequestInfo | URL, init: RequestInit, silence: number): Promise<Response> {
  const limit = new AbortController()
  let timer: NodeJS.Timeout | undefined
  const listen = (ms: number) => {
    clearTimeout(timer)
    timer = setTimeout(() => limit.abort(new Error(OUT_OF_TIME)), ms)
  }
  const sent = typeof init.body === 'string' ? init.body.length : 0
  try {
    listen(silence + sent / BYTES_SENT_PER_MS)
    const signal = init.signal ? AbortSignal.any([init.signal, limit.signal]) : limit.signal
    const response = await fetch(input, { ...init, signal })
    if (!response.body) return response
    const parts: Uint8Array<ArrayBuffer>[] = []
    for (const reader = response.body.getReader(); ;) {
      listen(silence)
      const { done, value } = await reader.read()
      if (done) return new Response(new Blob(parts), response)
      parts.push(value)
    }
  } finally {
    clearTimeout(timer)
  }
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
