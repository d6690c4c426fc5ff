import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import type { Browser, CDPSession, Target } from 'puppeteer-core'
import type { Desktop } from '../Desktop.ts'
import { openDesktop } from '../openDesktop.ts'
import { guardChannels } from '../pageGuard.ts'
import { isOnline } from '../network.ts'
import { openableAddress, openWith } from '../openWithSystem.ts'
import type { SecretBox, Shell, WindowOptions } from '../Shell.ts'
import { BrowserWindow, type OpenedTarget } from './BrowserWindow.ts'
import { findBrowser, profileOf } from './findBrowser.ts'
import { overhearBrowser } from './noWindow.ts'
import { launchBrowser, windowArguments } from './launchBrowser.ts'
import { pageWorkArea } from './browserPlacement.ts'
import { PageMessages } from './PageMessages.ts'
import type { PageSource } from './PageHost.ts'
import { StorageJournal } from './StorageJournal.ts'
import { allowPage } from './permissions.ts'
import { closeStrayWindows } from './strayWindows.ts'
import { printToPdf } from './printToPdf.ts'

export type ShellStart = {
  readonly userData: string
  readonly assets: string
  /** Program and arguments that open the built application; null in a development run. */
  readonly command: readonly string[] | null
  readonly pages: PageSource
  readonly debugPort: number | null
  /** Keys of page storage that change every second or so. */
  readonly tickingKeys: readonly string[]
}

/** The first page of a window is empty and bears the window's own mark, by which it is found. */
const blankPage = (mark: string) => `data:text/html,<title>${mark}</title>`

/** The library's own closing kills a browser that is already on its way out, before it has written page storage. */
const askToEnd = (browser: Browser) =>
  browser
    .target()
    .createCDPSession()
    .then((session) => session.send('Browser.close'))
    .catch(() => {})

const BROWSER_END_WAIT_MS = 4000

/** Answers whether the browser came to its own end, with page storage on the disk. */
async function browserEnds(browser: Browser): Promise<boolean> {
  const process = browser.process()
  if (!process) return false
  if (process.exitCode === null && process.signalCode === null)
    await Promise.race([
      once(process, 'exit'),
      new Promise((resolve) => setTimeout(resolve, BROWSER_END_WAIT_MS)),
    ])
  return process.exitCode === 0
}

/** The desktop shell on the machine's Chromium-family browser: one browser process, one application window a page. */
export async function startBrowserShell(start: ShellStart): Promise<Shell> {
  const executable = findBrowser(start.userData)
  const profile = profileOf(executable, start.userData)
  const whyNoWindow = overhearBrowser(executable)
  const messages = new PageMessages()
  const journal = new StorageJournal(
    join(start.userData, 'page-storage.json'),
    join(profile, 'Default', 'Local Storage'),
    new Set(start.tickingKeys),
  )
  const windows = new Map<Target, BrowserWindow>()
  const exitListeners: ((crashed: boolean) => void)[] = []
  const activationListeners: (() => void)[] = []
  let quitting = false
  let hadWindow = false
  let secrets: Promise<SecretBox | null> | undefined
  let mainSession: CDPSession | null = null

  let lastMark = 0
  const nextMark = () => `pellmora-${process.pid}-${++lastMark}`
  let waitingMark: string | null = nextMark()
  const [desktop, browser]: [Desktop, Browser] = await Promise.all([
    openDesktop(start),
    launchBrowser({
      executable,
      profile,
      firstAddress: blankPage(waitingMark),
      debugPort: start.debugPort,
    }).catch((error: Error) => Promise.reject(whyNoWindow(error))),
  ])
  allowPage(browser, start.pages.origin).catch((error: Error) =>
    console.warn('Notices and copying may need a permission:', error.message),
  )
  const openAddress = async (address: string) => {
    const href = openableAddress(address)
    return href !== null && openWith(desktop.opener, href) === ''
  }
  messages.handle(guardChannels.openAddress, (_sender, address: string) => void openAddress(address))

  closeStrayWindows(browser, {
    hasPageTimer: !desktop.floats,
    hasTools: start.pages.folder === null,
    onActivated: () => activationListeners.forEach((listener) => listener()),
  })
  browser.on('targetdestroyed', (target) => {
    windows.get(target)?.forget()
    windows.delete(target)
  })
  browser.on('disconnected', () => {
    if (!quitting && !hadWindow) console.error(whyNoWindow().message)
    const crashed = !quitting && (windows.size > 0 || !hadWindow)
    for (const window of windows.values()) window.forget()
    desktop.close()
    // The browser writes page storage to disk after it has hung up, and it is killed as soon as this process ends.
    void browserEnds(browser).then(async (inOrder) => {
      // With the end of the desktop's session the browser leaves in order too, but has no time to write.
      await journal
        .end(inOrder && !crashed)
        .catch((error: unknown) => console.error('Page storage was not left in order:', error))
      for (const listener of exitListeners) listener(crashed)
    })
  })

  async function openTarget(options: WindowOptions): Promise<OpenedTarget & { target: Target }> {
    const isFirst = waitingMark !== null
    const mark = waitingMark ?? nextMark()
    waitingMark = null
    // The new process hands the address to the running browser and ends. An update may have taken its program away.
    if (!isFirst)
      await once(spawn(executable, windowArguments(profile, blankPage(mark)), { stdio: 'ignore' }), 'spawn')
    const target = await browser
      .waitForTarget((found) => found.type() === 'page' && found.url().includes(mark))
      .catch(async (error: unknown) => {
        // Without any window nobody could end the application.
        if (isFirst) await askToEnd(browser)
        throw error
      })
    hadWindow = true
    const session = await target.createCDPSession()
    journal.follow(session, isFirst)
    if (options.taskbar) mainSession = session
    return {
      target,
      session,
      place: (events) => desktop.place({ session, mark }, options, events),
    }
  }

  function createWindow(options: WindowOptions): BrowserWindow {
    const opened = openTarget(options).then((found) => {
      windows.set(found.target, window)
      return found
    })
    const window: BrowserWindow = new BrowserWindow(options, opened, start.pages, (sender, message, answer) =>
      messages.receive(sender, message, answer),
    )
    opened.catch((error: unknown) => {
      // Without its first window the application ends. Any other can be asked for again.
      if (!hadWindow) return
      console.error('The browser opened no other window:', error)
      window.forget()
    })
    return window
  }

  return {
    userData: start.userData,
    messages,
    createWindow,
    openDialog: (_parent, request) => desktop.askOpenPath(request),
    saveDialog: (_parent, request) => desktop.askSavePath(request),
    openAddress,
    openFolder: async (path) => openWith(desktop.opener, path),
    showNotice: desktop.showNotice,
    createTray: desktop.createTray,
    registerHotkey: desktop.registerHotkey,
    releaseHotkeys: desktop.releaseHotkeys,
    hotkeyCommand: desktop.hotkeyCommand,
    floats: desktop.floats,
    workArea: async (near) =>
      (await desktop.workArea(near)) ?? pageWorkArea(mainSession?.detached ? null : mainSession),
    printToPdf: (html) => printToPdf(executable, html),
    launchAtLogin: desktop.launchAtLogin,
    secrets: () => (secrets ??= desktop.secrets()),
    forgetRemovedValues: async () => {
      if (mainSession) await journal.takeOver(mainSession, start.pages.origin)
    },
    isOnline,
    onActivate: (listener) => void activationListeners.push(listener),
    onExit: (listener) => void exitListeners.push(listener),
    quit: async () => {
      if (quitting) return true
      quitting = true
      const gone = await Promise.all([...windows.values()].map((window) => window.close()))
      quitting = !gone.includes(false)
      if (quitting && browser.connected) await askToEnd(browser)
      return quitting
    },
  }
}
