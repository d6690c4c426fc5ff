import type { Browser } from 'puppeteer-core'

/** What the pages use: notices, copying text, storage that is not cleared, an assistant on the user's own network. */
const wanted = ['notifications', 'clipboardSanitizedWrite', 'durableStorage'] as const
const networkOnly = ['localNetworkAccess'] as const

/** Everything that is not named is refused without a question. It holds for as long as the session does. */
export async function allowPage(browser: Browser, origin: string): Promise<void> {
  const session = await browser.target().createCDPSession()
  const grant = (permissions: readonly string[]) =>
    session.send('Browser.grantPermissions', { origin, permissions: [...permissions] as never })
  // Older browsers do not know the last one, nor ask for it.
  await grant([...wanted, ...networkOnly]).catch(() => grant(wanted))
}
