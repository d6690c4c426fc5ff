/** Records that travel between the main process and the pages. Plain data only. */

export type ServiceError = { readonly code: string; readonly message: string }
export type ServiceFailure = { readonly ok: false; readonly error: ServiceError }
export type ServiceResult<T extends object = object> = ({ readonly ok: true } & T) | ServiceFailure

export type AccountStatus = {
  readonly signedIn: boolean
  readonly email: string | null
  readonly userId: string | null
  readonly resendSeconds: number
  /** The system has no safe place for secrets, so a session lasts until the program ends. */
  readonly noKeyring?: true
}

/**
 * How much this PC knows of its account: not all of it yet, all as it was some time ago, or all as it is. Without an
 * account there is nothing more to know.
 */
export type AccountCopy = 'downloading' | 'behind' | 'current'

export type SyncStatus = {
  readonly state: 'off' | 'synced' | 'syncing' | 'offline' | 'error'
  readonly pending: number
  readonly lastSyncedAt: string | null
  readonly error: ServiceError | null
  readonly diary: 'off' | 'needsPassphrase' | 'on'
  readonly vaultConflict: boolean
  readonly vaultOffer: boolean
  readonly email: string | null
  readonly needsDecision: boolean
  readonly copy: AccountCopy
  /** The cloud's migrations that have not been run: some tables stay on this PC until then. */
  readonly missingMigrations: readonly string[]
}

/** Nobody is signed in. The order of the fields counts: a status is told when its text has changed. */
export const syncOff: SyncStatus = {
  state: 'off',
  pending: 0,
  lastSyncedAt: null,
  error: null,
  diary: 'off',
  vaultConflict: false,
  vaultOffer: false,
  email: null,
  needsDecision: false,
  copy: 'current',
  missingMigrations: [],
}

/** What removing this PC's data would take from its last place: the codes with which a removal is refused. */
export type Loss = 'diaryNotSynced' | 'diaryUnchecked' | 'unsynced' | 'oldCopies'
/** The losses that the user has agreed to; true stands for all. */
export type Force = boolean | readonly Loss[]
export type DecisionAnswer = SyncStatus & { readonly refused?: Loss }

/** My own card in Grove. */
export type GroveCard = {
  readonly userId: string
  readonly displayName: string
  readonly avatar: string | null
  readonly about: string | null
  readonly approveFollowers: boolean
  readonly findable: boolean
  readonly leavesFrom: 'grove' | 'off'
  readonly code: string | null
  /** The code in the form in which people read it to each other; empty without a code. */
  readonly codeText: string
  readonly createdAt: string | null
}

export type GroveStatus = {
  /** `paused` on another PC: the page then switches Use Grove off here. */
  readonly state: 'off' | 'signedOut' | 'needsProfile' | 'ready' | 'offline' | 'error' | 'paused'
  readonly me: GroveCard | null
  readonly counts: { readonly requests: number; readonly invites: number; readonly leaves: number }
  readonly pendingShared: number
  readonly queued: number
  readonly lastRefreshedAt: string | null
  readonly error: ServiceError | null
}

export type SessionType = 'focus' | 'shortBreak' | 'longBreak'
export type TimerMode = 'setup' | 'running' | 'paused' | 'completed'

/** What the main window publishes of its focus timer; the main process only forwards it. */
export type TimerSnapshot = {
  readonly timeLeft?: number
  readonly mode: TimerMode
  readonly duration: number
  readonly sessionType: SessionType
  readonly linkedTaskTitle?: string | null
  readonly focusLines?: boolean
  readonly sessionStart?: string | null
  readonly lastParkedAt?: number
  readonly lastMinutes?: number | null
  readonly lastType?: SessionType | null
  readonly lastInterrupted?: boolean
}

export const miniCommands = ['start', 'pause', 'resume', 'break', 'focus'] as const
export type MiniCommand = (typeof miniCommands)[number]

export type SettingsPayload = { readonly data: Record<string, unknown>; readonly updatedAt: string }
