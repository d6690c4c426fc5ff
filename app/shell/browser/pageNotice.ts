import type { CDPSession } from 'puppeteer-core'
import type { Notice } from '../Shell.ts'

/** A notice of the browser, for desktops where only an installed program has notices of its own. */
export async function showPageNotice(
  page: CDPSession,
  { title, body }: Notice,
  onClick: () => void,
): Promise<void> {
  const expression = `new Promise((end) => {
    const notice = new Notification(${JSON.stringify(title)}, { body: ${JSON.stringify(body)} })
    notice.onclick = () => end(true)
    notice.onclose = () => end(false)
  })`
  const { result } = await page.send('Runtime.evaluate', { expression, awaitPromise: true })
  if (result.value === true) onClick()
}
