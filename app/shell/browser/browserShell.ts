import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Browser, Target } from 'puppeteer-core'
import { askOpenPath, askSavePath } from '../desktop/dialogs.ts'
import { showNotice } from '../desktop/notices.ts'
import { openAddress, openFolder } from '../desktop/openWithSystem.ts'
import { showTray } from '../desktop/tray.ts'
import { guardChannels } from '../pageGuard.ts'
import { findBrowser } from '../programs.ts'
import { isOnline } from '../network.ts'
import type { Shell, WindowOptions } from '../Shell.ts'
import { Hotkeys } from '../x11/hotkeys.ts'
import { findWorkArea } from '../x11/workArea.ts'
import { XConnection } from '../x11/XConnection.ts'
import { findWindow, XPlacement } from '../x11/XPlacement.ts'
import { createBrowserPlacement } from './browserPlacement.ts'
import { BrowserWindow, type OpenedTarget } from './BrowserWindow.ts'
import { launchBrowser, windowArguments } from './launchBrowser.ts'
import { PageMessages } from './PageMessages.ts'
import type { PageSource } from './PageHost.ts'
import { StorageJournal } from './StorageJournal.ts'
import { allowPage } from './permissions.ts'
import { printToPdf } from './printToPdf.ts'

export type ShellStart = {
  readonly userData: string
  readonly assets: string
  readonly pages: PageSource
  readonly debugPort: number | null
  /** Keys of page storage that change every second or so. */
  readonly tickingKeys: readonly string[]
}

/** The first page of a window is empty and bears the window's own mark, by which it is found. */
const blankPage = (mark: string) => `data:text/html,<title>${mark}</title>`

async function connectDesktop(): Promise<XConnection | null> {
  if (process.platform !== 'linux') return null
  return XConnection.open(process.env.DISPLAY ?? '').catch((error: Error) => {
    console.warn(
      'Floating windows and the global hotkey: off, because no X11 desktop answers:',
      error.message,
    )
    return null
  })
}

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
  const executable = findBrowser()
  const icon = readFileSync(join(start.assets, 'window.icon'))
  const profile = join(start.userData, 'browser')
  const messages = new PageMessages()
  const journal = new StorageJournal(join(start.userData, 'page-storage.json'), new Set(start.tickingKeys))
  const windows = new Map<Target, BrowserWindow>()
  const exitListeners: ((crashed: boolean) => void)[] = []
  let quitting = false

  let lastMark = 0
  const nextMark = () => `pellmora-${process.pid}-${++lastMark}`
  let waitingMark: string | null = nextMark()
  const [desktop, browser]: [XConnection | null, Browser] = await Promise.all([
    connectDesktop(),
    launchBrowser({ executable, profile, firstAddress: blankPage(waitingMark), debugPort: start.debugPort }),
  ])
  const hotkeys = desktop && new Hotkeys(desktop)
  allowPage(browser, start.pages.origin).catch((error: Error) =>
    console.warn('Notices and copying may need a permission:', error.message),
  )
  messages.handle(guardChannels.openAddress, (_sender, address: string) => void openAddress(address))

  browser.on('targetcreated', (target) => {
    // The page's own attempts are caught in the page; what still opens a window is none of ours.
    if (target.type() === 'page' && target.opener()) void target.page().then((page) => page?.close())
  })
  browser.on('targetdestroyed', (target) => {
    windows.get(target)?.forget()
    windows.delete(target)
  })
  browser.on('disconnected', () => {
    const crashed = !quitting && windows.size > 0
    for (const window of windows.values()) window.forget()
    desktop?.close()
    // The browser writes page storage to disk after it has hung up, and it is killed as soon as this process ends.
    void browserEnds(browser).then(async (inOrder) => {
      await journal.end(inOrder)
      for (const listener of exitListeners) listener(crashed)
    })
  })

  async function openTarget(options: WindowOptions): Promise<OpenedTarget & { target: Target }> {
    const isFirst = waitingMark !== null
    const mark = waitingMark ?? nextMark()
    // The new process hands the address to the running browser and ends.
    if (!waitingMark) spawn(executable, windowArguments(profile, blankPage(mark)), { stdio: 'ignore' })
    waitingMark = null
    const target = await browser.waitForTarget(
      (found) => found.type() === 'page' && found.url().includes(mark),
    )
    const session = await target.createCDPSession()
    journal.follow(session, isFirst)
    return {
      target,
      session,
      place: async (events) => {
        const found = desktop && (await findWindow(desktop, mark))
        return found
          ? XPlacement.take(desktop, found, options, events, icon)
          : createBrowserPlacement(session, options, events)
      },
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
    return window
  }

  return {
    userData: start.userData,
    messages,
    createWindow,
    openDialog: (_parent, request) => askOpenPath(request),
    saveDialog: (_parent, request) => askSavePath(request),
    openAddress: async (address) => openAddress(address),
    openFolder: async (path) => openFolder(path),
    showNotice: (notice, onClick) => showNotice(notice, join(start.assets, 'icon.png'), onClick),
    createTray: showTray,
    registerHotkey: async (accelerator, action) => (await hotkeys?.register(accelerator, action)) ?? false,
    releaseHotkeys: async () => hotkeys?.releaseAll(),
    workArea: async (near) =>
      desktop ? findWorkArea(desktop, near) : { x: 0, y: 0, width: 1280, height: 800 },
    printToPdf: (html) => printToPdf(executable, html),
    // Only an installed build can start with the system, and there is none yet.
    launchAtLogin: { supported: false, enabled: () => false, set: () => {} },
    secrets: async () => null,
    isOnline,
    onExit: (listener) => void exitListeners.push(listener),
    quit: async () => {
      if (quitting) return
      quitting = true
      await Promise.all([...windows.values()].map((window) => window.close()))
      await browser.close().catch(() => {})
    },
  }
}
