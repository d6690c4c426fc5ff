import { DatabaseManager } from './database/DatabaseManager.ts'
import type { environment } from './environment.ts'
import { startBrowserShell } from './shell/browser/browserShell.ts'
import { PAGE_ORIGIN } from './shell/browser/pageFiles.ts'
import type { SqlValue } from '@bridge/appBridge.ts'

type Start = {
  readonly environment: typeof environment
  readonly pages: string
  readonly assets: string
  readonly preload: string
}

export async function startApp({ environment, pages, assets, preload }: Start): Promise<void> {
  const shell = await startBrowserShell({
    userData: environment.userData,
    assets,
    pages: {
      origin: environment.devServer ?? PAGE_ORIGIN,
      folder: environment.devServer ? null : pages,
      preload,
    },
    debugPort: environment.debugPort,
  })
  const store = new DatabaseManager({ folder: environment.userData })
  await store.init()
  shell.messages.handle('db-query', (_sender, sql: string, params: SqlValue[]) => store.query(sql, params))
  const main = shell.createWindow({
    width: 1200,
    height: 800,
    title: 'Pellmora',
    backgroundColor: '#121212',
    frame: true,
    resizable: true,
    taskbar: true,
    alwaysOnTop: false,
  })
  main.on('ready', () => void main.maximize().then(() => main.show()))
  shell.onExit(() => process.exit(0))
}
