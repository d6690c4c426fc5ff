import { basename, dirname, join } from 'node:path'
import type { CDPSession } from 'puppeteer-core'
import { createBrowserPlacement } from '../browser/browserPlacement.ts'
import { showPageNotice } from '../browser/pageNotice.ts'
import type { Desktop, DesktopStart } from '../Desktop.ts'
import { askWithExtension } from '../fileNames.ts'
import { runProgram } from '../run.ts'
import type { FileFilter } from '../Shell.ts'
import { openKeychain } from './keychain.ts'
import { launchAgent } from './launchAgent.ts'
import { MenuBar } from './menuBar.ts'

const typesOf = (filters: readonly FileFilter[]) => {
  const extensions = filters.flatMap((filter) => filter.extensions)
  return extensions.includes('*') ? [] : extensions
}

/** Nothing but what every Mac has: its script runner, its keychain tool and the browser. */
export async function openMacDesktop({ assets, command }: DesktopStart): Promise<Desktop> {
  const menuBar = new MenuBar(assets)
  let mainPage: CDPSession | null = null
  const askPath = async (...args: readonly string[]) => {
    const script = join(assets, 'mac', 'fileDialog.js')
    const { code, output } = await runProgram('osascript', ['-l', 'JavaScript', script, ...args])
    if (code !== 0) throw new Error('The file dialog could not open.')
    return output || null
  }
  return {
    place: ({ session }, options, events) => {
      // The main window can be closed and opened again.
      if (options.taskbar) mainPage = session
      return createBrowserPlacement(session, options, events)
    },
    workArea: async () => null,
    askOpenPath: ({ folder, filters }) => askPath('open', folder, '', ...typesOf(filters)),
    askSavePath: (request) =>
      askWithExtension(request, (path) => askPath('save', dirname(path), basename(path))),
    opener: 'open',
    showNotice: (notice, onClick) => {
      if (!mainPage) return
      showPageNotice(mainPage, notice, onClick).catch((error: Error) =>
        console.warn('Could not show a notice:', error.message),
      )
    },
    createTray: (options) => menuBar.showTray(options),
    registerHotkey: (accelerator, action) => menuBar.registerHotkey(accelerator, action),
    releaseHotkeys: async () => menuBar.releaseHotkeys(),
    hotkeyCommand: null,
    floats: false,
    launchAtLogin: launchAgent(command),
    secrets: openKeychain,
    close: () => {},
  }
}
