import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { registerAccounts } from './accounts/register.ts'
import { registerCaptureHotkey, registerChannels, type Services } from './channels.ts'
import { DatabaseManager } from './database/DatabaseManager.ts'
import { environment, IS_TEST } from './environment.ts'
import { startBrowserShell } from './shell/browser/browserShell.ts'
import { PAGE_ORIGIN } from './shell/browser/pageFiles.ts'
import type { Shell } from './shell/Shell.ts'
import { registerTestChannels, withAnsweredDialogs } from './simulation.ts'
import { takeInstance } from './singleInstance.ts'
import { registerGrove } from './social/register.ts'
import { registerSync } from './sync/register.ts'
import { AppWindows, DEFAULT_CAPTURE_HOTKEY } from './windows.ts'

export type Build = {
  /** The folder of the built pages. */
  readonly pages: string
  readonly assets: string
  /** The script that gives each page its bridge. */
  readonly preload: string
  readonly version: string
}

/** Runs one step of the start; what fails is logged, and the start goes on without it. */
async function attempt<T>(complaint: string, step: () => T | Promise<T>): Promise<T | null> {
  try {
    return await step()
  } catch (error) {
    console.error(complaint, error)
    return null
  }
}

export async function startApp(build: Build): Promise<void> {
  console.time('Startup Duration')
  const { userData } = environment
  mkdirSync(userData, { recursive: true, mode: 0o700 })
  let windows: AppWindows | null = null
  const leaveInstance = await takeInstance(userData, () => void windows?.showApp())
  if (!leaveInstance) {
    console.log('Pellmora is already running; its window comes to the front.')
    return
  }

  // The browser takes longest to come up, and the store needs nothing of it.
  const store = new DatabaseManager({ folder: userData })
  const opening = attempt('Failed to initialize database:', async () => {
    await store.init()
    console.log('Database initialized successfully')
  })
  const started = await startBrowserShell({
    userData,
    assets: build.assets,
    pages: {
      origin: environment.devServer ?? PAGE_ORIGIN,
      folder: environment.devServer ? null : build.pages,
      preload: build.preload,
    },
    debugPort: environment.debugPort,
  })
  await opening

  const shell = IS_TEST ? withAnsweredDialogs(started) : started
  windows = new AppWindows(shell)
  endWith(shell, leaveInstance)

  const services: Services = { sync: null, grove: null }
  registerChannels({ shell, store, windows, services, version: build.version })
  if (IS_TEST) registerTestChannels(shell, windows)
  await attempt('Accounts could not start (the app works without them):', () => registerAccounts(shell))
  services.sync = await attempt('Sync could not start (the app works without it):', () =>
    registerSync(shell, store),
  )
  services.grove = await attempt('Grove could not start (the app works without it):', () =>
    registerGrove(shell, store),
  )

  windows.createMain()
  createTray(shell, windows, build.assets)
  await registerCaptureHotkey(shell, windows, DEFAULT_CAPTURE_HOTKEY)
  console.timeEnd('Startup Duration')
}

function createTray(shell: Shell, windows: AppWindows, assets: string): void {
  if (IS_TEST) return
  shell.createTray({
    icon: join(assets, 'tray.png'),
    tooltip: 'Pellmora',
    entries: [
      { label: 'Show App', action: () => void windows.showApp() },
      { label: 'Quit', action: () => void shell.quit() },
    ],
  })
}

/** Every write is on disk before its answer, so an end of any kind leaves nothing to save. */
function endWith(shell: Shell, leaveInstance: () => void): void {
  shell.onExit((crashed) => {
    if (crashed) console.error('The browser ended unexpectedly. Everything that was saved is safe.')
    leaveInstance()
    process.exit(crashed ? 1 : 0)
  })
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.once(signal, () => void shell.quit())
}
