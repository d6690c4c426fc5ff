import type { AuthAnswers, AuthOperation } from './account.ts'
import type { SocialChange } from './grove.ts'
import type {
  AccountStatus,
  DecisionAnswer,
  Force,
  GroveStatus,
  MiniCommand,
  ServiceResult,
  SettingsPayload,
  SyncStatus,
  TimerSnapshot,
} from './status.ts'

export type SqlValue = string | number | null
export type Row = Record<string, SqlValue>
/** One statement of several that are written together. */
export type Statement = {
  readonly sql: string
  readonly params?: readonly SqlValue[]
  /** No person asked for it, so it loses against whatever one has done to the row on another PC. */
  readonly unasked?: true
}
export type QueryAnswer = Row[] | { readonly success: true }

export type FileFilter = { readonly name: string; readonly extensions: readonly string[] }
export type PdfRequest = { readonly html: string; readonly suggestedName?: string }
export type PdfAnswer =
  | { readonly ok: true; readonly path: string }
  | { readonly ok: false; readonly cancelled: true }
  | { readonly ok: false; readonly cancelled?: false; readonly error: string }
export type TextFileRequest = {
  readonly defaultName?: string
  readonly content: string
  readonly filters?: readonly FileFilter[]
}
/** `error` says why, and is missing where the user has chosen no file. */
export type TextFileAnswer =
  { readonly saved: false; readonly error?: string } | { readonly saved: true; readonly filePath?: string }

/** `entries` are the readable ones; null when the file cannot be read well enough to lock them. */
export type OldDiary = { readonly file: string; readonly entries: readonly Row[] | null }
export type SealedDiary = {
  readonly file: string
  /** Tells the vault whose key has encrypted the entries. */
  readonly wrappedKey: string
  readonly entries: readonly { readonly id: string; readonly cipher: string }[]
}

export type Notice = { readonly title: string; readonly body: string; readonly route?: string }
export type StorageInfo = {
  readonly bytes: number
  readonly dbPath: string
  readonly folder: string
  /** The latest first. */
  readonly copies?: readonly SafetyCopy[]
}
/** The data from before a restore, in a file beside the database. */
export type SafetyCopy = {
  readonly file: string
  readonly at: string
  readonly rows: number
  /** The ids of the user's own songs at that time. */
  readonly songs: readonly string[]
}
/** Why the data cannot be used: the file is damaged, the disk is full, or the system does not let us read or write it. */
export type StoreTrouble = 'damaged' | 'full' | 'closed'
export type Recovery =
  | { readonly opened: false }
  | { readonly opened: true; readonly rows: number; readonly keptAs: string | null }
export type LaunchAtLogin = { readonly supported: boolean; readonly enabled: boolean }

export type Unsubscribe = () => void
export type Listen<T = void> = (callback: (payload: T) => void) => Unsubscribe
type Ask<Payload = void, Answer = unknown> = (payload: Payload) => Promise<Answer>

/**
 * The one object through which a page reaches the main process. It is put into every page before the page's own
 * scripts run; the pages use it only through `src/platform`, which also answers for a page that has none.
 */
export type AppBridge = {
  readonly testFlags: { readonly test: boolean; readonly prodOnboarding: boolean }
  dbQuery(sql: string, params?: readonly SqlValue[]): Promise<QueryAnswer>
  /** Runs the statements in one transaction: all of them are written, or none. */
  dbBatch(statements: readonly Statement[]): Promise<{ readonly success: true }>
  /** The tables whose rows have changed, after every write of any window, a pull or a restored backup. */
  onDataChanged: Listen<readonly string[]>
  invoke(channel: string, payload?: unknown): Promise<unknown>

  /** With `inPage` the page shows the timer in a window of its own making. */
  toggleMiniMode(wanted: boolean, inPage?: boolean): Promise<boolean>
  /** Whether the desktop can keep our windows on top. */
  getFloats(): Promise<boolean>
  onMiniModeChange(callback: (isMini: boolean) => void): void
  onMiniModeChanged: Listen<boolean>
  getMiniMode(): Promise<boolean>
  minimizeApp(): void
  toggleAlwaysOnTop(onTop: boolean): Promise<true>

  publishTimerState(snapshot: TimerSnapshot): void
  getTimerState(): Promise<TimerSnapshot | null>
  onTimerState: Listen<TimerSnapshot>
  sendMiniCommand(command: MiniCommand): void
  onMiniCommand: Listen<MiniCommand>

  exportPdf(request: PdfRequest): Promise<PdfAnswer>
  saveTextFile(request: TextFileRequest): Promise<TextFileAnswer>
  /**
   * The user's own songs are together longer than any message may be, so they pass one by one: while an answer names a
   * `song`, it is no end, and the page calls again with its `reply`.
   */
  backupData(request: BackupRequest | SongReply<string | null>): Promise<BackupAnswer>
  restoreData(request?: RestoreRequest | SongReply<boolean>): Promise<RestoreAnswer>
  /** The page has put what it took from a restored backup into its storage. */
  pageValuesTaken(): Promise<void>

  /** Copies of the data that the application has put aside and whose diary is not locked as the present one is. */
  readOldDiaries(): Promise<readonly OldDiary[]>
  sealOldDiary(sealed: SealedDiary): Promise<void>

  openDataFolder(): Promise<string>
  getStorageInfo(): Promise<StorageInfo>
  /** Null while all is well. */
  getStoreTrouble(): Promise<StoreTrouble | null>
  /** Opens the data once more; with `anew` a new database takes over what can still be read. */
  recoverStore(anew: boolean): Promise<Recovery>
  /** The status with which the assistant's server answers; null when it does not. */
  askAssistant(address: string): Promise<number | null>
  getAppVersion(): Promise<string>
  getLaunchAtLogin(): Promise<LaunchAtLogin>
  setLaunchAtLogin(wanted: boolean): Promise<LaunchAtLogin>

  sendNotification(notice: Notice): Promise<true>
  onNavigate: Listen<string>
  onAppHidden: Listen
  setCaptureHotkey(accelerator: string): Promise<boolean>
  /** On desktops that let no program hold a hotkey: what the user binds in their keyboard settings instead. */
  getCaptureCommand(): Promise<string | null>
  closeCapture(): void
  onCaptureOpen: Listen

  readonly auth: AuthBridge
  readonly sync: SyncBridge
  readonly social: SocialBridge
}

/** A song of the user's own as a data URL. */
export type Song = { readonly id: string; readonly src: string }
export type SongReply<Reply> = { readonly reply: Reply }

/** Page storage by key. In the settings the user's own songs are named and not contained. */
export type BackupRequest = { readonly local: Readonly<Record<string, string>> }
export type BackupAnswer =
  /** The id of a song whose bytes the file needs next; the reply is null where they are gone. */
  | { readonly saved: false; readonly song: string; readonly error?: undefined }
  /** `error` says why, and is missing where the user has chosen no file. */
  | { readonly saved: false; readonly song?: undefined; readonly error?: string }
  | {
      readonly saved: true
      readonly filePath: string
      readonly rows: number
      /** Tables that could not be read and are not in the file. */
      readonly missing: readonly string[]
    }

export type RestoreRequest = {
  /** What stands in page storage now, for the safety copy. */
  readonly local?: Readonly<Record<string, string>>
  /** Goes back to this safety copy; otherwise the user chooses a backup file. */
  readonly copy?: string
}
export type RestoreAnswer =
  /** A song for the page to keep; the reply says whether there was room for it. Nothing else has changed yet. */
  | { readonly restored: false; readonly song: Song; readonly error?: undefined }
  | {
      readonly restored: false
      readonly song?: undefined
      readonly error?: string
      /** The data were closed when the backup was asked for, and could be opened again. They stay as they are. */
      readonly opened?: true
    }
  | {
      readonly restored: true
      readonly rows: number
      /** Null when the copy could not be written. */
      readonly safetyCopy: string | null
      readonly local: Readonly<Record<string, string>> | null
    }

export type AuthBridge = {
  readonly [Operation in AuthOperation]: Ask<Record<string, unknown>, ServiceResult<AuthAnswers[Operation]>>
} & {
  /** False where nobody can have an account. */
  available: Ask<void, boolean>
  status: Ask<void, AccountStatus>
  onChanged: Listen<AccountStatus>
}

/** Good or not, an answer of sync tells how sync stands. */
export type SyncResult<T extends object = object> = ServiceResult<T> & { readonly status?: SyncStatus }

export type SyncBridge = {
  status: Ask<void, SyncStatus>
  now: Ask<void, SyncStatus>
  decide(choice: string, force?: Force): Promise<DecisionAnswer>
  signOut: Ask<{ wipe: boolean; force?: Force }, SyncResult<{ readonly auth?: AccountStatus }>>
  setDiaryPassphrase: Ask<string, SyncResult<{ readonly created: boolean }>>
  clearDiaryPassphrase: Ask<void, SyncStatus>
  resetDiaryCloud: Ask<void, SyncResult>
  getVaultConflict: Ask<void, Record<string, unknown> | null>
  resolveVaultConflict: Ask<Record<string, unknown>, SyncStatus>
  /** `before` is what the page held when the user changed them. */
  pushSettings(data: Record<string, unknown>, at: string, before?: SettingsPayload): Promise<boolean>
  /** What "settings", or the `app_meta` row of that key, holds before anybody has changed it. */
  tellDefault(name: string, value: object): Promise<void>
  getSettings: Ask<void, SettingsPayload | null>
  deviceId: Ask<void, string | null>
  onSettings: Listen<SettingsPayload>
  onStatus: Listen<SyncStatus>
  onApplied: Listen<readonly string[]>
  onNeedsDecision: Listen<{ readonly email: string | null }>
}

/** Every request of the Grove group, in the order in which its channels are installed. */
export const socialOperations = [
  'status',
  'refresh',
  'setEnabled',
  'getMe',
  'saveMe',
  'startGrove',
  'rotateCode',
  'findByCode',
  'growWith',
  'stopGrowingWith',
  'respond',
  'removeFollower',
  'block',
  'unblock',
  'grove',
  'person',
  'inbox',
  'markSeen',
  'sendLeaf',
  'publishSnapshot',
  'shareGoal',
  'shareHabit',
  'invite',
  'respondInvite',
  'leave',
  'removeMember',
  'endShare',
  'members',
  'checkins',
  'endedChoice',
  'sharedGoals',
  'forgetMe',
  'pause',
] as const
export type SocialOperation = (typeof socialOperations)[number]

export type SocialBridge = Record<SocialOperation, Ask<unknown>> & {
  onStatus: Listen<GroveStatus>
  onChanged: Listen<SocialChange>
  onApplied: Listen<readonly string[]>
}
