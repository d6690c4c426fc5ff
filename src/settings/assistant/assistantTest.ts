export type AssistantAnswer = { readonly reached: boolean; readonly text: string }

const longestWaitMs = 3500
const unreachable: AssistantAnswer = {
  reached: false,
  text: 'Not reachable. AI features stay unavailable; everything else works offline.',
}

/**
 * Asks the assistant's server for its list of models. The page's only request of its own: plain, without cookies or
 * other credentials, and only to web addresses.
 */
export async function testAssistant(endpoint: string): Promise<AssistantAnswer> {
  if (!/^https?:\/\//i.test(endpoint)) return unreachable
  try {
    const { ok, status } = await fetch(`${endpoint.replace(/\/+$/, '')}/api/tags`, {
      credentials: 'omit',
      referrerPolicy: 'no-referrer',
      signal: AbortSignal.timeout(longestWaitMs),
    })
    return ok
      ? { reached: true, text: 'Connected. The assistant can reach this address.' }
      : { reached: false, text: `The server answered with an error (${status}).` }
  } catch {
    return unreachable
  }
}
