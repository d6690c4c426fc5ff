import type { Browser } from 'puppeteer-core'

/** What the pages use: notices, copying text, storage that is not cleared. */
const wanted = ['notifications', 'clipboardSanitizedWrite', 'durableStorage'] as const

/** Everything that is not named is refused without a question. It holds for as long as the session does. */
export async function allowPage(browser: Browser, origin: string): Promise<void> {
  const session = await browser.target().createCDPSession()
  await session.send('Browser.grantPermissions', { origin, permissions: [...wanted] })
}
