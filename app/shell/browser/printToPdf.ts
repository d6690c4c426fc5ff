import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import puppeteer from 'puppeteer-core'
import { rootFlags } from './launchBrowser.ts'

const FONTS_WAIT_MS = 4000
/** Laying out a long diary takes seconds; a script that never ends must not hold the export for ever. */
const LAYOUT_WAIT_MS = 60_000

/** Nothing but the document itself may load: it can hold decrypted diary text and pictures from anywhere. */
const mayLoad = (address: string) => /^(data|blob):/i.test(address)

/**
 * Prints a complete HTML document on A4. It renders in a second, invisible browser, since one that shows windows
 * prints no files; its profile lives in memory and its host resolver knows no name.
 */
export async function printToPdf(executable: string, html: string): Promise<Uint8Array> {
  const profile = await mkdtemp(join(tmpdir(), 'pellmora-pdf-'))
  const browser = await puppeteer.launch({
    executablePath: executable,
    pipe: true,
    userDataDir: profile,
    defaultViewport: { width: 794, height: 1123 },
    args: [...rootFlags, '--incognito', '--host-resolver-rules=MAP * ~NOTFOUND', '--disk-cache-size=1'],
  })
  try {
    const context = await browser.createBrowserContext()
    const page = await context.newPage()
    page.on('popup', (opened) => void opened?.close())
    await page.goto('data:text/html,')
    await page.setRequestInterception(true)
    page.on('request', (request) => {
      const leaves = request.isNavigationRequest() && request.frame() === page.mainFrame()
      void (mayLoad(request.url()) && !leaves ? request.continue() : request.abort()).catch(() => {})
    })
    await page.evaluate(
      async (text, fontsWait, layoutWait) => {
        const atMost = (ms: number, work: unknown) =>
          Promise.race([work, new Promise((resolve) => setTimeout(resolve, ms))])
        document.open()
        document.write(text)
        document.close()
        await atMost(fontsWait, document.fonts.ready)
        const { __pdfReady: layOut } = window as { __pdfReady?: () => Promise<void> }
        if (typeof layOut === 'function') await atMost(layoutWait, layOut())
        await new Promise(requestAnimationFrame)
      },
      html,
      FONTS_WAIT_MS,
      LAYOUT_WAIT_MS,
    )
    return await page.pdf({
      format: 'A4',
      printBackground: true,
      preferCSSPageSize: true,
      waitForFonts: false,
    })
  } finally {
    await browser.close().catch(() => {})
    await rm(profile, { recursive: true, force: true, maxRetries: 5 }).catch(() => {})
  }
}
