import { join } from 'node:path'
import { createBrowserPlacement } from '../browser/browserPlacement.ts'
import type { Desktop, DesktopStart } from '../Desktop.ts'
import { bind } from './native.ts'
import { findWindow, findWorkArea, takeWindow } from './nativeWindow.ts'
import { NotificationArea } from './NotificationArea.ts'
import { writeText } from './registry.ts'
import { startup } from './startup.ts'

const APPLICATION_ID = 'com.tallywren.app'

const setApplicationId = bind<(id: string) => number>(
  'shell32',
  'int __stdcall SetCurrentProcessExplicitAppUserModelID(str16 id)',
)

/** Otherwise notices come from "Node.js". */
function nameNotices(icon: string): void {
  const key = `Software\\Classes\\AppUserModelId\\${APPLICATION_ID}`
  writeText(key, 'DisplayName', 'Pellmora')
  writeText(key, 'IconUri', icon)
  setApplicationId(APPLICATION_ID)
}

const complain = (error: Error) => console.warn('The notification area did not do as told:', error.message)

export async function openWindowsDesktop({ assets, command }: DesktopStart): Promise<Desktop> {
  try {
    nameNotices(join(assets, 'icon.png'))
  } catch (error) {
    complain(error as Error)
  }
  const area = new NotificationArea(join(assets, 'tray.png'))
  return {
    place: async ({ session, mark }, options, events) => {
      const window = await findWindow(mark)
      return createBrowserPlacement(session, options, events, window ? takeWindow(window, options) : null)
    },
    workArea: async (near) => findWorkArea(near),
    askOpenPath: async (request) => (await import('./fileDialogs.ts')).askOpenPath(request),
    askSavePath: async (request) => (await import('./fileDialogs.ts')).askSavePath(request),
    opener: 'explorer.exe',
    showNotice: (notice, onClick) => void area.showNotice(notice, onClick).catch(complain),
    createTray: (options) => void area.showTray(options).catch(complain),
    registerHotkey: (accelerator, action) => area.registerHotkey(accelerator, action),
    releaseHotkeys: () => area.releaseHotkeys(),
    hotkeyCommand: null,
    floats: true,
    launchAtLogin: startup(command),
    secrets: async () => (await import('./dataProtection.ts')).dataProtection,
    close: () => {},
  }
}
