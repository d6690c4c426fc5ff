import { spawn } from 'node:child_process'
import { join } from 'node:path'
import type { Browser, Target } from 'puppeteer-core'
import { askOpenPath, askSavePath } from '../desktop/dialogs.ts'
import { showNotice } from '../desktop/notices.ts'
import { openAddress, openFolder } from '../desktop/openWithSystem.ts'
import { findBrowser } from '../programs.ts'
import type { Shell, WindowOptions } from '../Shell.ts'
import { createBrowserPlacement } from './browserPlacement.ts'
import { BrowserWindow, type OpenedTarget } from './BrowserWindow.ts'
import { launchBrowser, windowArguments } from './launchBrowser.ts'
import { PageMessages } from './MessageHub.ts'
import type { PageSource } from './PageHost.ts'

export type ShellStart = {
  readonly userData: string
  readonly assets: string
  readonly pages: PageSource
  readonly debugPort: number | null
}

/** The first page of a window is empty and bears the window's own mark, by which its target is found. */
const blankPage = (mark: string) => `data:text/html,<title>${mark}</title>`

export async function startBrowserShell(start: ShellStart): Promise<Shell> {
  const executable = findBrowser()
  const profile = join(start.userData, 'browser')
  const messages = new PageMessages()
  const windows = new Map<Target, BrowserWindow>()
  const exitListeners: ((crashed: boolean) => void)[] = []
  let lastMark = 0
  let quitting = false

  const nextMark = () => `pellmora-${process.pid}-${++lastMark}`
  const firstMark = nextMark()
  let firstWindowTaken = false
  const browser: Browser = await launchBrowser({
    executable,
    profile,
    firstAddress: blankPage(firstMark),
    debugPort: start.debugPort,
  })

  browser.on('targetdestroyed', (target) => {
    windows.get(target)?.forget()
    windows.delete(target)
  })
  browser.on('disconnected', () => {
    const crashed = !quitting && windows.size > 0
    for (const window of windows.values()) window.forget()
    for (const listener of exitListeners) listener(crashed)
  })

  async function openTarget(): Promise<Target> {
    let mark = firstMark
    if (firstWindowTaken) {
      mark = nextMark()
      // The new process hands the address to the running browser and ends.
      spawn(executable, windowArguments(profile, blankPage(mark)), { stdio: 'ignore' })
    }
    firstWindowTaken = true
    return browser.waitForTarget((target) => target.type() === 'page' && target.url().includes(mark))
  }

  function createWindow(options: WindowOptions): BrowserWindow {
    const opening = openTarget()
    const opened = opening.then(async (target): Promise<OpenedTarget> => {
      windows.set(target, window)
      const session = await target.createCDPSession()
      return { session, place: (events) => createBrowserPlacement(session, events) }
    })
    const window: BrowserWindow = new BrowserWindow(
      options,
      opened,
      start.pages,
      (sender, message, answer) => void messages.receive(sender, message, answer),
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
    createTray: () => {},
    registerHotkey: async () => false,
    releaseHotkeys: async () => {},
    workArea: async () => ({ x: 0, y: 0, width: 1280, height: 800 }),
    printToPdf: async () => {
      throw new Error('Could not create the PDF.')
    },
    launchAtLogin: { supported: false, enabled: () => false, set: () => {} },
    secrets: {
      available: false,
      encrypt: () => {
        throw new Error('No secret store.')
      },
      decrypt: () => {
        throw new Error('No secret store.')
      },
    },
    onExit: (listener) => void exitListeners.push(listener),
    quit: async () => {
      quitting = true
      await browser.close().catch(() => {})
    },
  }
}
