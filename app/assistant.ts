const longestWaitMs = 3500

/**
 * Asks the assistant's server for its list of models and answers the status, or null when none comes. Pages may reach
 * nothing but their own files, so this process asks: plainly, without following the answer anywhere else.
 */
export async function askAssistant(address: unknown): Promise<number | null> {
  try {
    const url = new URL(`${String(address).replace(/\/+$/, '')}/api/tags`)
    if (!['http:', 'https:'].includes(url.protocol) || url.username || url.password) return null
    const answer = await fetch(url, { redirect: 'manual', signal: AbortSignal.timeout(longestWaitMs) })
    await answer.body?.cancel()
    return answer.status
  } catch {
    return null
  }
}
