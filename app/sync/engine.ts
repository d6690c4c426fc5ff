import { setImmediate as turn } from 'node:timers/promises'
import type { AccountCopy } from '@bridge/status.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { forgetOwnOfDeleted } from '../database/ownOfGoals.ts'
import { FIRST_MIGRATION, SYNC_TABLES } from '../database/tables.ts'
import { REPLACED_VAULTS } from '../database/trackingTriggers.ts'
import type { DiaryCloud } from './diary/diaryCloud.ts'
import { SetAside } from './delivery.ts'
import { hearFirst } from './hearFirst.ts'
import { forgetLeftInCloud, noteLeftInCloud } from './leftAccount.ts'
import { createPull, writeCursors } from './pull.ts'
import { pushAll, pushOutbox, pushSetAside } from './push.ts'
import * as settingsSync from './settingsSync.ts'
import { isRefusal, SyncError } from './SyncError.ts'
import { isSkipped, syncedTables, VAULT, type CycleContext } from './syncedTables.ts'
import { keepState, parsedState } from './syncState.ts'
import type { SyncCloud } from './transport.ts'
import { unknownTo } from './unknownTables.ts'
import * as wholeValues from './wholeValues.ts'

export type SyncUser = { readonly userId: string; readonly email: string | null }

export type CycleResult =
  | {
      readonly status: 'ok'
      /** Changes sent; what goes up with a whole table is not counted. */
      readonly pushed: number
      /** The tables whose rows here have changed. */
      readonly applied: readonly string[]
      /** Newer settings have come. */
      readonly settings: boolean
      /** Why a row cannot go up; everything else has. */
      readonly refusal: Error | null
    }
  /** This PC holds another account's data, and the user has not said what to do with it. */
  | { readonly status: 'needsDecision'; readonly email: string | null }

/** What a cycle tells on its way, so that nothing is kept from the pages when it fails later. */
export type CycleListener = {
  /** The first download of an account is about to start. */
  readonly onBegun?: () => void
  readonly onSettings?: () => void
  /** Once, however the cycle ends. */
  readonly onApplied?: (tables: readonly string[]) => void
}

/** For this long after a whole pull, what this PC holds counts as the account's present state. */
export const CURRENT_MS = 10 * 60_000

/** The cycle's account has left, or its diary key has changed: nothing more may be read or written for it. */
export class CycleEnded extends Error {}

export type SyncEngine = ReturnType<typeof createEngine>

/** Runs one cycle of sync when asked; knows nothing of windows, timers and the network. */
export function createEngine({
  store,
  cloud,
  getUser,
  diary,
  onWiped = () => {},
}: {
  readonly store: DatabaseManager
  readonly cloud: SyncCloud
  readonly getUser: () => SyncUser | null
  readonly diary?: DiaryCloud
  /** The synced rows of this PC have just been removed. */
  readonly onWiped?: () => void
}) {
  const pullAll = createPull(store)
  /** The account for which the user has said what to do with the data that is here. */
  let decidedFor: string | null = null
  let running: AbortController | null = null
  /** Written only together with something else, so that a cycle with nothing to do leaves the disk alone. */
  let lastSynced: string | null = null
  let heardAt = -Infinity
  /** Since when this PC has been in step with its account without a break. */
  let currentSince = Infinity
  let aside = new SetAside()
  /** Tables for which the cloud lacks the migration; null until it has been asked. */
  let unknown: readonly string[] | null = null

  const isEnabled = (): boolean => store.getSyncState('enabled') === '1'
  const isRemembered = (user: SyncUser | null): boolean => store.getSyncState('user_id') === user?.userId
  const uploaded = (): readonly string[] => parsedState<readonly string[]>(store, 'bulk_pushed') ?? []
  const missing = (context: CycleContext): readonly string[] => {
    const done = uploaded()
    return syncedTables(context)
      .map(({ name }) => name)
      .filter((name) => !done.includes(name))
  }

  function contextOf(user: SyncUser | null): CycleContext {
    return {
      diaryReady: Boolean(user && diary?.ready(user.userId)),
      codec: diary?.codec,
      vaultHold: Boolean(diary?.vaultConflict()),
      unknown: unknown ?? [],
    }
  }

  /** The first cycle of an account on this PC, or the first since its last sign-out. */
  function begin(user: SyncUser, changed: boolean): void {
    if (!isRemembered(user)) lastSynced = null
    aside = new SetAside()
    store._transaction(() => {
      if (!isRemembered(user)) keepState(store, 'last_synced_at', null)
      if (changed) {
        // Deletes made while signed out belong to the account before.
        const deletes = [...store.changes.pendingMap().values()].filter(({ op }) => op === 'delete')
        store.changes.clearOutbox(deletes.flatMap(({ ids }) => ids))
        settingsSync.forget(store, { keepsData: true })
        wholeValues.forget(store)
        keepState(store, 'vault_local_wins', null)
        keepState(store, REPLACED_VAULTS, null)
      }
      diary?.forgetAccount()
      writeCursors(store, {})
      keepState(store, 'bulk_pushed', [])
      keepState(store, 'user_id', user.userId)
      if (changed || !store.getSyncState('downloading'))
        keepState(store, 'downloading', changed ? 'other-data' : 'own-data')
      // From here on every edit is recorded, so none made during the first upload is lost.
      keepState(store, 'enabled', '1')
    })
  }

  async function runCycle(
    user: SyncUser,
    signal: AbortSignal,
    listener: CycleListener,
    applied: Set<string>,
  ): Promise<CycleResult> {
    const check = () => {
      if (signal.aborted || getUser()?.userId !== user.userId) throw new CycleEnded()
    }
    const guarded = within(wholeValues.notingSent(store, cloud), signal, check)
    const pause = async () => {
      await turn()
      check()
    }

    const before = store.getSyncState('user_id')
    const changed = Boolean(before) && before !== user.userId
    if (changed && decidedFor !== user.userId) return { status: 'needsDecision', email: user.email }
    const begins = changed || !isEnabled()
    if (begins) await step('begin', () => begin(user, changed))
    decidedFor = null
    if (begins) listener.onBegun?.()

    let settings = false
    const hearSettings = async () => {
      if (!(await step('settings.pull', () => settingsSync.pullStep(store, guarded)))) return
      settings = true
      listener.onSettings?.()
    }
    // They say how everything that follows is to be shown, and to whom.
    if (store.getSyncState('downloading')) await hearSettings()

    // Until they are all known, each cycle asks again: what has waited then goes both ways.
    if (unknown?.length !== 0)
      unknown = await step('tables', () => unknownTo(guarded, unknown ?? SYNC_TABLES.map(({ name }) => name)))

    await step('diary.checkParams', () => diary?.checkParams())
    const vaultHold =
      contextOf(user).diaryReady &&
      (await step('diary.reconcileVault', () => diary?.reconcileVault(guarded) ?? false))
    const context: CycleContext = {
      ...contextOf(user),
      vaultHold,
      pause,
      onApplied: (table) => applied.add(table),
    }

    let finished: readonly string[] = []
    const due = missing(context)
    for (const table of due) {
      await step('hearFirst', () => hearFirst(store, guarded, context, table))
      const count = await step(`pushAll:${table}`, () => pushAll(store, guarded, table, context, aside))
      finished = [...finished, table]
      // Many tables are empty: not each of them is worth a write.
      if (count === 0 && table !== due.at(-1)) continue
      keepState(store, 'bulk_pushed', [...uploaded(), ...finished])
      finished = []
    }
    await step('hearFirst', () => hearFirst(store, guarded, context))
    let pushed = await step('pushOutbox', () => pushOutbox(store, guarded, context, aside))
    if (settingsSync.hasPending(store)) await hearSettings()
    let refused: SyncError | null = null
    try {
      pushed += await settingsSync.pushStep(store, guarded)
    } catch (error) {
      if (!isRefusal(error)) throw named('settings.push', error)
      refused = error
    }
    const isWhole = await step('pull', () => pullAll(guarded, context))
    if (isWhole) forgetOwnOfDeleted(store)
    if (isWhole && (await step('diary.afterPull', () => diary?.afterPull(guarded)))) applied.add(VAULT)
    await hearSettings()
    diary?.checkParams()
    if (isWhole) {
      if (copy() !== 'current') currentSince = Date.now()
      heardAt = Date.now()
      keepState(store, 'downloading', null)
    }
    pushed += await step('pushSetAside', () => pushSetAside(store, guarded, context, aside))
    refused ??= aside.refusal()

    lastSynced = store._isoNow()
    if (begins || pushed > 0 || applied.size > 0 || settings) keepLastSynced()
    return {
      status: 'ok',
      pushed,
      applied: [...applied],
      settings,
      refusal: refused && named('push', refused),
    }
  }

  /** Known from the store alone: at a start the pages ask before the session is there. */
  function copy(): AccountCopy {
    if (!isEnabled()) return 'current'
    if (store.getSyncState('downloading')) return 'downloading'
    return Math.abs(Date.now() - heardAt) < CURRENT_MS ? 'current' : 'behind'
  }

  /** The last good cycle is known after a restart too. */
  function keepLastSynced(): void {
    if (lastSynced) keepState(store, 'last_synced_at', lastSynced)
  }

  /** Ends a running cycle at once: it writes and sends nothing more. */
  function interrupt(): void {
    running?.abort()
    running = null
  }

  function stop({ wipe = false }: { readonly wipe?: boolean } = {}): void {
    interrupt()
    decidedFor = null
    store._transaction(() => {
      if (wipe) {
        store.changes.wipeSynced()
        settingsSync.forget(store)
        wholeValues.forget(store)
        forgetLeftInCloud(store)
        lastSynced = null
        for (const key of ['user_id', 'last_synced_at', 'downloading']) keepState(store, key, null)
        for (const key of ['vault_conflict', 'vault_local_wins', REPLACED_VAULTS]) keepState(store, key, null)
      } else if (isEnabled()) {
        const context = contextOf({ userId: store.getSyncState('user_id') ?? '', email: null })
        noteLeftInCloud(
          store,
          uploaded().filter((table) => !isSkipped(table, context)),
        )
      }
      keepState(store, 'enabled', '0')
      keepState(store, 'bulk_pushed', [])
      writeCursors(store, {})
      keepLastSynced()
    })
    if (wipe) onWiped()
  }

  return {
    interrupt,
    stop,
    keepLastSynced,
    isEnabled,

    async cycle(listener: CycleListener = {}): Promise<CycleResult> {
      const user = getUser()
      if (!user) throw new SyncError('auth', 'Not signed in.')
      // One for each cycle: what waits for its end must not outlive it.
      const own = new AbortController()
      running = own
      const applied = new Set<string>()
      try {
        return await runCycle(user, own.signal, listener, applied)
      } finally {
        if (running === own) running = null
        if (applied.size > 0) listener.onApplied?.([...applied])
      }
    },

    /**
     * What to do with the data of the account before: it goes to the present account too, or is removed. That happens at
     * once: what is written while the next cycle waits for the network was not part of the question.
     */
    decide(wanted: unknown): void {
      if (wanted === 'wipeLocal') stop({ wipe: true })
      decidedFor = getUser()?.userId ?? null
    },
    hasDecision: (): boolean => decidedFor !== null,

    copy,
    currentSince: (): number => currentSince,

    pending(): number {
      const context = { ...contextOf(getUser()), unknown: [] }
      const rows = store.changes
        .pendingCounts()
        .reduce((sum, { tbl, count }) => (isSkipped(tbl, context) ? sum : sum + count), 0)
      return rows + Number(settingsSync.hasPending(store))
    },

    /**
     * Whether rows may be here that the account's cloud has never seen. They are not among the pending changes: rows
     * from before the first sign-in go up with their whole table.
     */
    owesUpload(): boolean {
      const user = getUser()
      return (
        !isEnabled() ||
        !isRemembered(user) ||
        missing(contextOf(user)).length > 0 ||
        unknown?.some((table) => store.changes.digest(table) !== '') ||
        Boolean(diary?.vaultConflict())
      )
    },

    /** What the cloud's owner has to run so that everything syncs. */
    missingMigrations: (): readonly string[] => [
      ...new Set(
        SYNC_TABLES.filter(({ name }) => unknown?.includes(name)).map(
          ({ migration = FIRST_MIGRATION }) => migration,
        ),
      ),
    ],

    /** Null for an account that has not synced here yet, whoever was here before. */
    lastSyncedAt(): string | null {
      const user = getUser()
      return user && !isRemembered(user) ? null : (lastSynced ?? store.getSyncState('last_synced_at'))
    },
  }
}

/** The cloud as one cycle may use it: every answer that comes after the cycle's end is dropped. */
function within(cloud: SyncCloud, signal: AbortSignal, check: () => void): SyncCloud {
  const ended = new Promise<never>((_, reject) =>
    signal.addEventListener('abort', () => reject(new CycleEnded()), { once: true }),
  )
  ended.catch(() => {})
  const during = async <T>(work: () => Promise<T>): Promise<T> => {
    check()
    const answer = await Promise.race([work(), ended])
    check()
    return answer
  }
  return {
    pull: (...args) => during(() => cloud.pull(...args)),
    push: (...args) => during(() => cloud.push(...args)),
    del: (...args) => during(() => cloud.del(...args)),
    pushSettings: (...args) => during(() => cloud.pushSettings(...args)),
    purge: (...args) => during(() => cloud.purge(...args)),
  }
}

/** Failures that the user can do something about pass as they are; the others tell the log where they happened. */
async function step<T>(name: string, work: () => T | Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    throw named(name, error)
  }
}

function named(name: string, error: unknown): Error {
  if (error instanceof CycleEnded || (error instanceof SyncError && error.code !== 'other')) return error
  // The backend's own words may quote a private row, so only its code is told.
  const code = error instanceof SyncError && error.backendCode ? ` (${error.backendCode})` : ''
  const message = error instanceof Error ? error.message : String(error)
  return new Error(`[${name}] ${message}${code}`, { cause: error })
}
