import { setTimeout as wait } from 'node:timers/promises'
import {
  syncOff,
  type DecisionAnswer,
  type Force,
  type ServiceFailure,
  type SyncStatus,
} from '@bridge/status.ts'
import type { Accounts } from '../accounts/accounts.ts'
import { forgetParkedGoals } from '../database/parkedGoals.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import { createScheduler } from './CycleScheduler.ts'
import type { DiaryCloud } from './diary/diaryCloud.ts'
import { CycleEnded, type CycleListener, type CycleResult, type SyncEngine } from './engine.ts'
import { createLosses, refusalFor } from './losses.ts'
import * as settingsSync from './settingsSync.ts'
import { mapCloudError, SyncError, type SyncErrorCode } from './SyncError.ts'
import type { SyncCloud } from './transport.ts'

/** How long a sign-out waits for a cycle that is under way. */
const LAST_CYCLE_MS = 10_000

const failed = (code: string, message: string): ServiceFailure => ({ ok: false, error: { code, message } })

export type SyncService = ReturnType<typeof createSyncService>

/** Runs sync for whoever is signed in, and tells every window how it stands. */
export function createSyncService({
  host: { store, shell, tell, isVisible },
  accounts,
  cloud,
  diary,
  engine,
  isSimulated = () => false,
}: {
  readonly host: ServiceHost
  readonly accounts: Accounts
  readonly cloud: SyncCloud
  readonly diary: DiaryCloud
  readonly engine: SyncEngine
  /** Whether somebody else plays sync towards the pages. */
  readonly isSimulated?: () => boolean
}) {
  let status: SyncStatus = syncOff
  let lastTold = ''
  let ended = false
  let isLeaving = false
  let inFlight: Promise<{ readonly ok: boolean }> | null = null

  function set(change: Partial<Pick<SyncStatus, 'state' | 'error' | 'needsDecision'>> = {}): SyncStatus {
    if (isSimulated()) return status
    const session = accounts.getSyncSession()
    status = {
      ...status,
      ...change,
      pending: engine.pending(),
      lastSyncedAt: engine.lastSyncedAt(),
      diary: diary.status(session?.userId ?? null),
      vaultConflict: diary.vaultConflict() !== null,
      vaultOffer: diary.vaultOffer() !== null,
      email: session?.email ?? null,
      copy: engine.copy(),
      missingMigrations: session ? engine.missingMigrations() : [],
    }
    const text = JSON.stringify(status)
    if (text !== lastTold) {
      lastTold = text
      tell('sync:status', status)
    }
    return status
  }
  const signedOut = () => set({ state: 'off', error: null, needsDecision: false })
  const hitProblem = ({ code, message }: SyncError) =>
    set(code === 'offline' ? { state: 'offline', error: null } : { state: 'error', error: { code, message } })

  /** Rows stand in neither the log nor the status: an error may quote them. */
  function complain(error: unknown): SyncError {
    const mapped = mapCloudError(error)
    if (mapped.code === 'other')
      console.warn('[sync] cycle failed:', error instanceof Error ? error.message : 'an unknown failure')
    return mapped
  }

  function finish(result: CycleResult): void {
    if (result.status === 'needsDecision') {
      const isKnown = status.needsDecision
      set({ state: 'off', error: null, needsDecision: true })
      if (!isKnown) tell('sync:needsDecision', { email: result.email })
      return
    }
    if (result.refusal) {
      const { code, message } = complain(result.refusal)
      set({ state: 'error', error: { code, message }, needsDecision: false })
    } else set({ state: 'synced', error: null, needsDecision: false })
  }

  const tellSettings = () => tell('sync:settings', settingsSync.remote(store))
  const tellPages: CycleListener = {
    onBegun: () => set(),
    onSettings: tellSettings,
    onApplied: (tables) => tell('sync:applied', tables),
  }

  async function runCycle(): Promise<{ readonly ok: boolean }> {
    if (!accounts.getSyncSession()) {
      signedOut()
      return { ok: true }
    }
    // Who has answered is not asked again, however long the first sync takes or often it fails.
    if (engine.hasDecision()) set({ needsDecision: false })
    if (!shell.isOnline()) {
      set({ state: 'offline', error: null })
      return { ok: false }
    }
    set({ state: 'syncing', error: null })
    try {
      finish(await engine.cycle(tellPages))
      return { ok: true }
    } catch (error) {
      // Whoever ended the cycle has set the status, or starts the next one.
      if (error instanceof CycleEnded) return { ok: true }
      hitProblem(complain(error))
      return { ok: false }
    }
  }

  /** One cycle at a time, whoever asks. */
  const run = (): Promise<{ readonly ok: boolean }> =>
    (inFlight ??= runCycle().finally(() => (inFlight = null)))

  const scheduler = createScheduler({ run, isOnline: () => shell.isOnline(), isVisible })

  /** After a change that a running cycle must not mix with: it ends, and a new one begins. */
  async function beginAgain(): Promise<void> {
    engine.interrupt()
    await inFlight
    scheduler.now()
  }

  function onSession(): void {
    const session = accounts.getSyncSession()
    if (!session) {
      scheduler.stop()
      if (engine.isEnabled()) engine.stop()
      else engine.interrupt()
      diary.clear()
      signedOut()
      return
    }
    // The last requests before a sign-out may renew the session: a cycle would bring back what has just been removed.
    if (isLeaving) return
    const holder = diary.heldFor()
    if (holder !== null && holder !== session.userId) diary.clear()
    scheduler.start()
    scheduler.now()
    set()
  }

  /** A cycle that is under way may have begun before the last change. */
  async function syncAnew(): Promise<boolean> {
    await inFlight
    return (await run()).ok
  }
  const losses = createLosses({ store, cloud, diary, engine, syncAnew })

  const withStatus = <T extends object>(answer: T) => ({ ...answer, status: set() })

  /** Runs a change of the diary's key; what goes wrong is answered. */
  async function changeDiary<T extends { readonly ok: boolean }>(work: () => Promise<T>) {
    if (!accounts.getSyncSession()) return withStatus(failed('auth', 'Sign in first.'))
    try {
      const answer = await work()
      if (answer.ok) void beginAgain()
      return withStatus(answer)
    } catch (error) {
      const { code, message } = mapCloudError(error)
      return withStatus(failed(code satisfies SyncErrorCode, message))
    }
  }

  return {
    set,
    scheduler,

    start(): void {
      if (ended) return
      accounts.onSessionChange(onSession)
      // Only what was written here: what a pull brings has nothing to send.
      store.onChanged(({ recorded }) => {
        if (recorded.length === 0) return
        scheduler.nudge()
        // No cycle will soon tell how many changes wait.
        if (status.state === 'offline' || status.state === 'error') set()
      })
      if (accounts.getSyncSession()) scheduler.start()
      else if (engine.isEnabled()) engine.stop()
      set()
    },
    end(): void {
      ended = true
      scheduler.stop()
      engine.interrupt()
      engine.keepLastSynced()
    },

    /** For what speaks for the account: it hears what the person has changed elsewhere first. */
    async hearAccount() {
      // Nothing syncs in the simulation.
      if (!accounts.getSyncSession()) return { since: -Infinity }
      // A first download may take an hour, and a cloud that fails is asked ever more seldom: nobody waits for either.
      if (engine.copy() !== 'current' || scheduler.failures() > 0) return null
      await inFlight
      if (!scheduler.isActive() || !(await run()).ok || status.needsDecision) return null
      return { since: engine.currentSince() }
    },

    now(): SyncStatus {
      scheduler.now()
      return set()
    },
    decide(choice: unknown, force: Force = false): DecisionAnswer {
      if (!status.needsDecision) return set()
      const refused = choice === 'wipeLocal' && losses.ofLeftAccount(force)
      if (refused) return { ...set(), refused }
      engine.decide(choice)
      if (choice === 'wipeLocal') forgetParkedGoals(store)
      scheduler.now()
      return set({ needsDecision: false })
    },

    async signOut({ wipe = false, force = false }: { readonly wipe?: boolean; readonly force?: Force } = {}) {
      const session = accounts.getSyncSession()
      const loss =
        wipe && (session ? await losses.ofSignedIn(session.userId, force) : losses.ofLeftAccount(force))
      if (loss) return withStatus(refusalFor(loss))
      scheduler.stop()
      // Nothing may be written between the look at what would be lost and the removal.
      if (!wipe) await Promise.race([inFlight, wait(LAST_CYCLE_MS, undefined, { ref: false })])
      isLeaving = true
      engine.stop({ wipe })
      const answer = await accounts.signOut().finally(() => (isLeaving = false))
      if (wipe) forgetParkedGoals(store)
      diary.clear()
      return { ok: true, status: signedOut(), ...(answer.ok && { auth: answer.status }) }
    },

    setDiaryPassphrase: (passphrase: unknown) => changeDiary(() => diary.setPassphrase(cloud, passphrase)),
    resetDiaryCloud: () =>
      changeDiary(async () => {
        // What a cycle still sends would outlast the reset.
        await inFlight
        // The user was told that this PC keeps the diary: it takes what the others have written first.
        if (diary.heldFor() && !((await syncAnew()) && diary.heldFor()))
          return failed('other', 'This PC could not fetch your latest entries first. Nothing was deleted.')
        await diary.resetCloud(cloud)
        return { ok: true }
      }),
    clearDiaryPassphrase(): SyncStatus {
      diary.clear()
      void beginAgain()
      return set()
    },
    resolveVaultConflict(adopted: unknown): SyncStatus & { readonly refused?: true } {
      const isDone = diary.resolveVaultConflict(adopted === 'offer' ? 'offer' : 'cloud')
      if (!isDone) return { ...set(), refused: true }
      scheduler.now()
      return set()
    },
    pushSettings(data: unknown, at: unknown, before: unknown): boolean {
      if (!settingsSync.queue(store, data, at, before)) return false
      if (settingsSync.remote(store)?.updatedAt !== at) tellSettings()
      if (accounts.getSyncSession()) scheduler.nudge()
      return true
    },
  }
}
