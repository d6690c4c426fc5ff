import { setTimeout as pause } from 'node:timers/promises'
import type {
  BackupAnswer,
  BackupRequest,
  LaunchAtLogin,
  Notice,
  PdfRequest,
  RestoreAnswer,
  RestoreRequest,
  SealedDiary,
  SongReply,
  SqlValue,
  Statement,
  TextFileRequest,
} from '@bridge/appBridge.ts'
import { miniCommands, type TimerSnapshot } from '@bridge/status.ts'
import { askAssistant } from './assistant.ts'
import { backupData, recoverStore, restoreData } from './backupFiles.ts'
import type { DatabaseManager } from './database/DatabaseManager.ts'
import { readOldDiaries, sealOldDiary } from './database/oldDiaries.ts'
import { forgetPageValues } from './database/pageValues.ts'
import { safetyCopies } from './database/safetyCopies.ts'
import { statementKind } from './database/sqlText.ts'
import { saveTextFile } from './documents.ts'
import { IS_TEST, environment } from './environment.ts'
import { exportPdf } from './pdf.ts'
import type { AppWindow, Shell } from './shell/Shell.ts'
import type { AppWindows } from './windows.ts'

type Parts = {
  readonly shell: Shell
  readonly store: DatabaseManager
  readonly windows: AppWindows
  /** Sync and Grove read the store as they start; without it they wait for its recovery. */
  readonly startServices: () => Promise<void>
  readonly version: string
}

export function registerChannels(parts: Parts): void {
  registerData(parts)
  registerWindows(parts)
  registerSystem(parts)
}

function registerData({ shell, store, windows, startServices, version }: Parts): void {
  const { handle } = shell.messages
  const refusePrivate = (sql: string) => {
    if (store.isPrivateSql(sql)) throw new Error('That table is not available to the app screens.')
  }
  const untilWritable = async (sql: string) => {
    if (environment.writeDelay > 0 && statementKind(sql) === 'write') await pause(environment.writeDelay)
  }
  handle('db-query', async (_sender, sql: string, params: SqlValue[] = []) => {
    refusePrivate(sql)
    await untilWritable(sql)
    return store.query(sql, params)
  })
  handle('db-batch', async (_sender, statements: readonly Statement[]) => {
    for (const { sql } of statements) refusePrivate(sql)
    await untilWritable(statements[0]?.sql ?? '')
    return store.queryTogether(statements)
  })
  store.onChanged(({ tables }) => windows.tell('db-changed', tables))
  handle('read-old-diaries', () => readOldDiaries(store))
  handle('seal-old-diary', (_sender, sealed: SealedDiary) => sealOldDiary(store, sealed))
  handle('get-storage-info', () => ({
    ...store.storageInfo(),
    copies: safetyCopies(store.storageInfo().folder),
  }))
  const backup = songBySong((sender, request?: BackupRequest) =>
    backupData(shell, store, sender, version, request),
  )
  handle('data-backup', async (sender, request?: BackupRequest | SongReply<string | null>) => {
    const { value, done } = await backup(sender, request)
    return done ? value : ({ saved: false, song: value } satisfies BackupAnswer)
  })
  const recovering = async <Answer>(work: () => Promise<Answer>): Promise<Answer> => {
    const before = store.trouble
    const answer = await work()
    if (before && !store.trouble) await startServices()
    return answer
  }
  const restore = songBySong((sender, request?: RestoreRequest) => restoreData(shell, store, sender, request))
  handle('data-restore', (sender, request?: RestoreRequest | SongReply<boolean>) =>
    recovering(async () => {
      const { value, done } = await restore(sender, request)
      return done ? value : ({ restored: false, song: value } satisfies RestoreAnswer)
    }),
  )
  handle('page-values-taken', async () => {
    await shell.forgetRemovedValues()
    forgetPageValues(store)
  })
  handle('get-store-trouble', () => store.trouble)
  handle('recover-store', (_sender, anew: unknown) => recovering(() => recoverStore(store, Boolean(anew))))
  handle('export-pdf', (sender, request?: PdfRequest) =>
    exportPdf(shell, request, { parent: sender, simulated: IS_TEST }),
  )
  handle('save-text-file', (sender, request: TextFileRequest) => saveTextFile(shell, sender, request))
}

/** Each reply of the page takes the work to its next song; any other request begins anew. */
function songBySong<Song, Answer, Reply, Request>(
  begin: (sender: AppWindow, request?: Request) => AsyncGenerator<Song, Answer, Reply>,
) {
  let work: AsyncGenerator<Song, Answer, Reply> | null = null
  return (sender: AppWindow, request?: Request | SongReply<Reply>): Promise<IteratorResult<Song, Answer>> => {
    if (work && isReply(request)) return work.next(request.reply)
    // A page that was reloaded has left it behind.
    void work?.return(undefined as never)
    work = begin(sender, request as Request)
    return work.next(undefined as never)
  }
}

const isReply = <Reply>(request: unknown): request is SongReply<Reply> =>
  typeof request === 'object' && request !== null && 'reply' in request

function registerWindows({ shell, windows }: Parts): void {
  const { handle } = shell.messages
  let lastTimerState: TimerSnapshot | null = null

  handle('mini-mode-toggle', (sender, wanted: unknown, inPage?: unknown) =>
    // Out of the mini mode, the main window asks where it has become very narrow.
    wanted || windows.isMiniMode || sender !== windows.main
      ? windows.setMiniMode(Boolean(wanted), inPage === true)
      : windows.main.maximize().then(() => false),
  )
  handle('get-floats', () => shell.floats)
  handle('get-mini-mode', () => windows.isMiniMode)
  handle('minimize-app', async () => {
    await windows.mainShown
    await windows.main?.minimize()
  })
  handle('maximize-app', () => windows.main?.toggleMaximized())
  handle('close-app', () => windows.quit())
  handle('toggle-always-on-top', async (_sender, onTop: unknown) => {
    await windows.main?.setAlwaysOnTop(Boolean(onTop))
    return true
  })
  // The timer runs in the main window; the mini window shows it and asks.
  handle('timer-state', (sender, snapshot: TimerSnapshot) => {
    if (sender !== windows.main) return
    lastTimerState = snapshot
    windows.mini?.send('timer-state', snapshot)
  })
  handle('get-timer-state', () => lastTimerState)
  handle('mini-command', (sender, command: unknown) => {
    if (sender === windows.mini && miniCommands.some((known) => known === command))
      windows.main?.send('mini-command', command)
  })
  handle('get-capture-command', () => shell.hotkeyCommand)
  handle('capture-close', () => windows.capture?.hide())
  handle('set-capture-hotkey', (_sender, accelerator: unknown) =>
    registerCaptureHotkey(shell, windows, accelerator ? String(accelerator) : null),
  )
}

function registerSystem({ shell, store, windows, version }: Parts): void {
  const { handle } = shell.messages
  handle('get-app-version', () => version)
  handle('get-test-flags', () => environment.testFlags)
  handle('ask-assistant', (_sender, address: unknown) => askAssistant(address))
  handle('open-data-folder', () => shell.openFolder(store.storageInfo().folder))

  const launchAtLogin = async (): Promise<LaunchAtLogin> => ({
    supported: shell.launchAtLogin.supported,
    enabled: shell.launchAtLogin.supported && (await shell.launchAtLogin.enabled()),
  })
  handle('get-launch-at-login', launchAtLogin)
  handle('set-launch-at-login', async (_sender, wanted: unknown) => {
    if (shell.launchAtLogin.supported) await shell.launchAtLogin.set(Boolean(wanted))
    return launchAtLogin()
  })

  handle('show-notification', (_sender, { title, body, route: wanted }: Notice) => {
    const route = typeof wanted === 'string' && wanted.startsWith('/') ? wanted : null
    shell.showNotice({ title, body }, () => {
      if (!windows.main) return
      void windows.showApp().then(() => route && windows.main?.send('navigate', route))
    })
    return true
  })
}

let lastHotkeyChange: Promise<unknown> = Promise.resolve()

/**
 * The old combination goes first, so a refused one leaves none. One change after the other: the page asks for the user's
 * own combination while the usual one may still be on its way.
 */
export function registerCaptureHotkey(
  shell: Shell,
  windows: AppWindows,
  accelerator: string | null,
): Promise<boolean> {
  // Where the desktop itself holds the hotkey, there is nothing to refuse.
  if (IS_TEST || shell.hotkeyCommand) return Promise.resolve(true)
  const change = lastHotkeyChange.then(async () => {
    await shell.releaseHotkeys()
    return accelerator === null || shell.registerHotkey(accelerator, () => void windows.showCapture())
  })
  lastHotkeyChange = change.catch(() => {})
  return change
}
