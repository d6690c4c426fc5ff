import { spawn } from 'node:child_process'
import { accessSync, constants, mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { registerAccounts } from './accounts/register.ts'
import { registerCaptureHotkey, registerChannels } from './channels.ts'
import { DatabaseManager } from './database/DatabaseManager.ts'
import { pageStart } from './database/pageStart.ts'
import { StoreInUseError } from './database/StoreEngine.ts'
import { environment, IS_TEST } from './environment.ts'
import { startBrowserShell } from './shell/browser/browserShell.ts'
import { PAGE_ORIGIN } from './shell/browser/pageFiles.ts'
import type { ServiceHost } from './ServiceHost.ts'
import type { Shell } from './shell/Shell.ts'
import { registerTestChannels, simulateDesktop } from './simulation.ts'
import { hearStarts, wakeRunning } from './singleInstance.ts'
import { registerGrove } from './social/register.ts'
import { registerSync } from './sync/register.ts'
import { clearUnfinished } from './wholeFile.ts'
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

/**
 * The browser works only with a folder to write to. Where the data lie in none, it gets another for as long as it takes
 * to say so.
 */
function folderForBrowser(userData: string): string {
  try {
    mkdirSync(userData, { recursive: true, mode: 0o700 })
    accessSync(userData, constants.W_OK)
    return userData
  } catch (error) {
    const reason = error instanceof Error ? error.message : String(error)
    console.error(`Pellmora cannot write to its data folder ${userData}:`, reason)
    return mkdtempSync(join(tmpdir(), 'pellmora-'))
  }
}

/** How often a start waits for an instance that is just coming up or just ending; each turn takes about a second. */
const CLAIM_TURNS = 6

/**
 * Answers null when another instance runs on the data folder; one that answers is then in front. Nothing is opened before
 * it has gone: without open data it holds no lock, and still has its windows. Between two starts at once the database's
 * own lock decides. A store that cannot be opened for another reason is answered all the same: the window then says so.
 */
async function claimStore(userData: string): Promise<DatabaseManager | null> {
  for (let turn = 1; ; turn++) {
    const running = await wakeRunning(userData, environment.wish)
    if (running === 'here') {
      console.log('Pellmora is already running; its window comes to the front.')
      return null
    }
    if (running === 'ending' && turn < CLAIM_TURNS) {
      await wait(1000)
      continue
    }
    if (running !== 'nobody') {
      console.error(
        `Another Pellmora uses this data folder and does not ${running === 'ending' ? 'end' : 'answer'}.`,
      )
      process.exitCode = 1
      return null
    }
    const store = new DatabaseManager({ folder: userData })
    try {
      await store.init()
      console.log('Database initialized successfully')
      return store
    } catch (error) {
      if (error instanceof StoreInUseError && turn < CLAIM_TURNS) continue
      console.error('Failed to initialize database:', error)
      return store
    }
  }
}

export async function startApp(build: Build): Promise<void> {
  console.time('Startup Duration')
  const userData = folderForBrowser(environment.userData)
  const isAway = userData !== environment.userData
  const store = await claimStore(environment.userData)
  if (!store) return
  await attempt('What the last run left half written stays:', () => clearUnfinished(userData))
  let opened: AppWindows | null = null
  const stopHearing = await hearStarts(userData, (wish) => {
    if (wish === 'capture') void opened?.showCapture()
    else if (wish === 'app') void opened?.showApp()
    return !opened?.isEnding
  })

  const started = await startBrowserShell({
    userData,
    assets: build.assets,
    command: environment.devServer ? null : [process.execPath, process.argv[1]!],
    pages: {
      origin: environment.devServer ?? PAGE_ORIGIN,
      folder: environment.devServer ? null : build.pages,
      preload: build.preload,
    },
    debugPort: environment.debugPort,
    tickingKeys: ['focus_timeLeft'],
  })

  const shell = IS_TEST ? simulateDesktop(started) : started
  const windows = new AppWindows(shell, () => pageStart(store))

  const endings: (() => void | Promise<void>)[] = [stopHearing]
  if (isAway) endings.push(() => rmSync(userData, { recursive: true, force: true }))
  const host: ServiceHost = {
    shell,
    store,
    tell: (event, payload) => windows.tell(event, payload),
    isVisible: () => windows.isVisible,
    onEnd: (stop) => void endings.push(stop),
  }
  endWith(shell, windows, endings)
  const accounts = await attempt('Accounts could not start (the app works without them):', () =>
    registerAccounts(host),
  )
  const startServices = async () => {
    // The folder can be written by now, so the browser belongs there, too.
    if (isAway && !store.trouble) return startAnew(store, windows)
    const sync = await attempt('Sync could not start (the app works without it):', () =>
      registerSync(host, accounts),
    )
    await attempt('Grove could not start (the app works without it):', () =>
      registerGrove(host, accounts, sync),
    )
  }
  registerChannels({ shell, store, windows, startServices, version: build.version })
  if (IS_TEST) registerTestChannels(shell, windows)
  await startServices()

  windows.createMain(environment.wish === 'background')
  opened = windows
  shell.onActivate(() => void windows.showApp())
  void windows.mainShown.then(() => {
    if (!IS_TEST) createTray(shell, windows)
    if (environment.wish === 'capture') void windows.showCapture()
  })
  await registerCaptureHotkey(shell, windows, DEFAULT_CAPTURE_HOTKEY)
  console.timeEnd('Startup Duration')
  await attempt('Start with the system could not be renewed:', () => renewLaunchAtLogin(shell))
}

/**
 * The system's entry names one version of Node.js and one folder, which may be gone tomorrow. It opens the usual data,
 * so a run on other data leaves it alone.
 */
async function renewLaunchAtLogin({ launchAtLogin }: Shell): Promise<void> {
  if (environment.isUsualData && launchAtLogin.supported && (await launchAtLogin.enabled()))
    await launchAtLogin.set(true)
}

function startAnew(store: DatabaseManager, windows: AppWindows): void {
  store.close()
  spawn(process.execPath, process.argv.slice(1), { detached: true, stdio: 'ignore' })
    .on('error', (error) => console.error('Pellmora could not start again:', error))
    .unref()
  void windows.quit()
}

function createTray(shell: Shell, windows: AppWindows): void {
  shell.createTray({
    tooltip: 'Pellmora',
    entries: [
      { label: 'Show App', action: () => void windows.showApp() },
      { label: 'Quit', action: () => void windows.quit() },
    ],
  })
}

/** Every write is on disk before its answer, so an end of any kind leaves nothing to save. */
function endWith(shell: Shell, windows: AppWindows, endings: readonly (() => void | Promise<void>)[]): void {
  shell.onExit(async (crashed) => {
    if (crashed) console.error('The browser ended unexpectedly. Everything that was saved is safe.')
    // What began last may still need what began before it.
    for (const end of endings.toReversed()) await attempt('The end was not in order:', end)
    process.exit(crashed ? 1 : 0)
  })
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const)
    process.once(signal, () => void windows.quit())
}
