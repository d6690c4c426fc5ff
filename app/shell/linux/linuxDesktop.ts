import { join } from 'node:path'
import { createBrowserPlacement } from '../browser/browserPlacement.ts'
import { commandLine } from '../commandLine.ts'
import { environment } from '../../environment.ts'
import type { Desktop, DesktopStart } from '../Desktop.ts'
import { autostart } from './autostart.ts'
import * as helpers from './helperDialogs.ts'
import { Hotkeys } from './x11/hotkeys.ts'
import { findWorkArea } from './x11/workArea.ts'
import { XConnection } from './x11/XConnection.ts'
import { findWindow, XPlacement } from './x11/XPlacement.ts'
import { readFileSync } from 'node:fs'

const { env } = process

const connect = () =>
  XConnection.open(env.DISPLAY ?? '').catch((error: Error) => {
    console.warn('Floating windows are ordinary ones, because no X11 desktop answers:', error.message)
    return null
  })

/** Says once what this desktop lacks. */
const reported = new Set<string>()
const isOff = (feature: string) => (error: Error) => {
  if (!reported.has(feature))
    console.warn(`${feature}: off, because this desktop offers none:`, error.message)
  reported.add(feature)
  return null
}

/**
 * X11 for the windows and the hotkey, the session bus for the rest. What speaks over the bus is fetched on its first use,
 * which is after the first window stands.
 */
export async function openLinuxDesktop({ assets, command }: DesktopStart): Promise<Desktop> {
  const x = env.DISPLAY && !environment.plainWindows ? await connect() : null
  // Programs see the keys of other programs' windows only on a desktop that is all X11.
  const hotkeys = x && !env.WAYLAND_DISPLAY ? new Hotkeys(x) : null
  const icon = readFileSync(join(assets, 'window.icon'))

  /** The user has just clicked in the window that asks. */
  const askingWindow = async () => {
    const [active] = x ? await x.numbers(x.root, '_NET_ACTIVE_WINDOW') : []
    return active ? `x11:${active.toString(16)}` : ''
  }

  return {
    place: async ({ session, mark }, options, events) => {
      const found = x && (await findWindow(x, mark))
      if (found) return XPlacement.take(x, found, options, events, icon)
      const placement = await createBrowserPlacement(session, options, events)
      // Wayland lets no program bring its minimised window back.
      return { ...placement, minimize: async () => {} }
    },
    workArea: async (near) => x && findWorkArea(x, near),
    askOpenPath: async (request) => {
      const { askOpenPath, hasPortal } = await import('./bus/portalDialogs.ts')
      return (await hasPortal()) ? askOpenPath(request, await askingWindow()) : helpers.askOpenPath(request)
    },
    askSavePath: async (request) => {
      const { askSavePath, hasPortal } = await import('./bus/portalDialogs.ts')
      return (await hasPortal()) ? askSavePath(request, await askingWindow()) : helpers.askSavePath(request)
    },
    opener: 'xdg-open',
    showNotice: (notice, onClick) =>
      void import('./bus/notices.ts')
        .then(({ showNotice }) => showNotice(notice, join(assets, 'icon.png'), onClick))
        .catch(isOff('Desktop notices')),
    createTray: (options) =>
      void import('./bus/tray.ts').then(({ showTray }) => showTray(options, icon)).catch(isOff('Tray icon')),
    registerHotkey: async (accelerator, action) => (await hotkeys?.register(accelerator, action)) ?? false,
    releaseHotkeys: async () => hotkeys?.releaseAll(),
    floats: x !== null,
    hotkeyCommand: hotkeys || !command ? null : commandLine([...command, '--capture']),
    launchAtLogin: autostart(command),
    secrets: () =>
      import('./bus/keyring.ts').then(({ openKeyring }) => openKeyring()).catch(isOff('Keyring')),
    close: () => x?.close(),
  }
}
