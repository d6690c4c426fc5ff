import { rmSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import puppeteer from 'puppeteer-core'
import { withoutCrashReports } from './crashReports.ts'
import { snapFolder } from './findBrowser.ts'
import { rootFlags, sameProcessFlags } from './launchBrowser.ts'

const FONTS_WAIT_MS = 4000
/** Laying out a long diary takes seconds; a script that never ends must not hold the export for ever. */
const LAYOUT_WAIT_MS = 60_000

/** Nothing but the document itself may load: it can hold decrypted diary text and pictures from anywhere. */
const mayLoad = (address: string) => /^(data|blob):/i.test(address)

/** Sockets pass by the filter of requests, so every connection is sent to a proxy that does not exist. */
const noNetwork = [
  '--proxy-server=http://127.0.0.1:9',
  '--proxy-bypass-list=<-loopback>',
  '--force-webrtc-ip-handling-policy=disable_non_proxied_udp',
]

/**
 * Prints a complete HTML document on A4. It renders in a second, invisible browser, since one that shows windows
 * prints no files; its profile lives in memory and it reaches no network.
 */
export async function printToPdf(executable: string, html: string): Promise<Uint8Array> {
  const profile = await mkdtemp(join(snapFolder(executable) ?? tmpdir(), 'pellmora-pdf-'))
  const removeProfile = () => rmSync(profile, { recursive: true, force: true })
  process.once('exit', removeProfile)
  const browser = await puppeteer.launch({
    executablePath: executable,
    env: withoutCrashReports(profile),
    pipe: true,
    userDataDir: profile,
    defaultViewport: { width: 794, height: 1123 },
    // Years of a diary take minutes.
    protocolTimeout: 0,
    // The application ends in its own order, and this browser with it.
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
    args: [...rootFlags, ...sameProcessFlags, '--incognito', '--disk-cache-size=1', ...noNetwork],
  })
  try {
    const page = (await browser.pages())[0] ?? (await browser.newPage())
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
        // A style sheet that may not load still holds back the scripts behind it.
        if (document.readyState !== 'complete')
          await atMost(
            fontsWait,
            new Promise((resolve) => window.addEventListener('load', resolve, { once: true })),
          )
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
      timeout: 0,
    })
  } finally {
    await browser.close().catch(() => {})
    process.off('exit', removeProfile)
    await rm(profile, { recursive: true, force: true, maxRetries: 5 }).catch(() => {})
  }
}
