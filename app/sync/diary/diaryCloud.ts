import { beforeAnyChange } from '@bridge/stamps.ts'
import type { ServiceFailure, SyncStatus } from '@bridge/status.ts'
import type { DatabaseManager } from '../../database/DatabaseManager.ts'
import { rowFromCloud } from '../cloudValues.ts'
import { readCursors, writeCursors } from '../pull.ts'
import { DIARY, DIARY_TABLES, VAULT, type CloudRow, type DiaryCodec } from '../syncedTables.ts'
import { keepState, parsedState } from '../syncState.ts'
import type { SyncCloud } from '../transport.ts'
import { everyCloudRow, missingInCloud, rowsOf } from './cloudCopy.ts'
import { openRow, sealRow } from './codec.ts'
import { keyFromParams, makeParams, type DiarySyncParams } from './diaryCrypto.ts'
import type { KeyStorage } from './keyStorage.ts'
import { noteRemnants, removeRemnants } from './remnants.ts'
import { sendReplacement, settleRemoval, waitingRemoval } from './vaultRemoval.ts'
import { createVaults, OFFER_PREFIX, valuesOf, type VaultValues } from './vaults.ts'

export const PARAM_KEY = 'diary_sync_params'
export const MIN_LENGTH = 8

/** A vault of the user's other PCs that this PC may take over with its PIN. */
export type AdoptableVault = VaultValues & { readonly source: 'cloud' | 'offer' }

type Held = { readonly userId: string; readonly key: Buffer; readonly salt: string }
type ParamsRow = { readonly row: CloudRow; readonly params: DiarySyncParams }

const refused = (code: string, message: string): ServiceFailure => ({ ok: false, error: { code, message } })
const signInFirst = refused('auth', 'Sign in first.')

function asParams(row: CloudRow | null | undefined): ParamsRow | null {
  if (!row || row['deleted_at']) return null
  try {
    const params = JSON.parse(String(row['value'])) as DiarySyncParams | null
    return params?.salt ? { row, params } : null
  } catch {
    return null
  }
}

/** What a reset leaves in the cloud until there is a new passphrase. */
const tellsOfReset = (row: CloudRow): boolean => row['key'] === PARAM_KEY && Boolean(row['deleted_at'])

/** Finds the account's params however many rows stand before them. */
async function cloudParams(cloud: SyncCloud): Promise<ParamsRow | null> {
  for await (const row of everyCloudRow(cloud, 'app_meta')) if (row['key'] === PARAM_KEY) return asParams(row)
  return null
}

export type DiaryCloud = ReturnType<typeof createDiary>

/**
 * How the diary travels: only once this PC holds the key that the account's passphrase gives, and only sealed with it.
 * `getUserId` tells who is signed in: whoever signs out while a key is being derived leaves none behind.
 */
export function createDiary({
  store,
  storage,
  getUserId,
}: {
  readonly store: DatabaseManager
  readonly storage: KeyStorage
  readonly getUserId: () => string | null
}) {
  let held: Held | null = null
  /** The cloud's vault, opened, or its tombstone, as this cycle has last seen it. */
  let cloudVault: CloudRow | null = null
  const vaults = createVaults(store, () => held?.key ?? null)

  const codec: DiaryCodec = {
    seal: (table, row) => sealRow(held?.key ?? null, table, row),
    open: (table, row) => openRow(held?.key ?? null, table, row),
    gate: (table, row, isDelete) => {
      if (table === DIARY && !isDelete) {
        noteRemnants(store, row)
        vaults.noteEntry(row)
      }
      if (table === 'app_meta' && tellsOfReset(row)) forgetPassphrase()
      if (table !== VAULT) return true
      cloudVault = row
      if (isDelete) return false
      const verdict = vaults.judgeVault(row)
      if (verdict === 'conflict') vaults.remember(row)
      if (verdict === 'force') vaults.forgetConflict()
      return verdict === 'force' ? 'force' : verdict === 'apply'
    },
  }

  function clear(): void {
    held = null
    cloudVault = null
    void storage.clear()
    vaults.forgetConflict()
  }

  /** The account has none any more, so this PC must not ask for it either. */
  function forgetPassphrase(): void {
    store.changes.applyRemote('app_meta', [], [{ key: PARAM_KEY }])
    clear()
  }

  /** The next cycle sends the whole diary, sealed with the present key, and asks for all of it. */
  function beginAnew(): void {
    const cursors = readCursors(store)
    writeCursors(
      store,
      Object.fromEntries(Object.entries(cursors).filter(([table]) => !DIARY_TABLES.includes(table))),
    )
    const pushed = parsedState<readonly string[]>(store, 'bulk_pushed') ?? []
    keepState(
      store,
      'bulk_pushed',
      pushed.filter((table) => !DIARY_TABLES.includes(table)),
    )
  }

  function hold(userId: string, key: Buffer, { row, params }: ParamsRow): void {
    store._transaction(() => {
      store.changes.applyRemote('app_meta', [rowFromCloud(row)])
      beginAnew()
    })
    held = { userId, key, salt: params.salt }
    void storage.save({ userId, key: key.toString('base64'), salt: params.salt })
  }

  const localParams = (): DiarySyncParams | null =>
    asParams(store.changes.getRow('app_meta', { key: PARAM_KEY }))?.params ?? null

  /** Drops a key that another PC's new passphrase has replaced. */
  function checkParams(): boolean {
    const salt = localParams()?.salt
    if (!held || !salt || salt === held.salt) return false
    clear()
    return true
  }

  return {
    /** Takes up the key that the last run left. */
    async load(): Promise<void> {
      const stored = await storage.load()
      if (stored?.key) held ??= { ...stored, key: Buffer.from(stored.key, 'base64') }
    },

    codec,
    clear,
    checkParams,
    ready: (userId: string): boolean => held?.userId === userId,
    heldFor: (): string | null => held?.userId ?? null,
    status: (userId: string | null): SyncStatus['diary'] =>
      !userId ? 'off' : held?.userId === userId ? 'on' : 'needsPassphrase',

    /** Opens the account's diary with its passphrase, or gives the account its first one. */
    async setPassphrase(
      cloud: SyncCloud,
      passphrase: unknown,
    ): Promise<{ readonly ok: true; readonly created: boolean } | ServiceFailure> {
      const userId = getUserId()
      if (!userId) return signInFirst
      if (typeof passphrase !== 'string' || passphrase.length < MIN_LENGTH)
        return refused('weak_passphrase', `Use at least ${MIN_LENGTH} characters.`)

      let kept = await cloudParams(cloud)
      let made: Buffer | null = null
      if (!kept) {
        // The person was asked for the one that they had set.
        if (localParams()) {
          forgetPassphrase()
          return refused(
            'no_passphrase',
            'Your cloud diary was reset, and its passphrase with it. Choose a new one.',
          )
        }
        const { params, key } = await makeParams(passphrase)
        if (getUserId() !== userId) return signInFirst
        const row = { key: PARAM_KEY, value: JSON.stringify(params), updated_at: store._isoNow() }
        await cloud.push('app_meta', [row])
        // Another PC may have made params in the same moment, and the cloud keeps one.
        kept = (await cloudParams(cloud)) ?? { row, params }
        if (kept.params.salt === params.salt) made = key
      }
      const key = made ?? (await keyFromParams(passphrase, kept.params))
      if (getUserId() !== userId) return signInFirst
      if (!key) return refused('wrong_passphrase', 'That is not the passphrase this diary was saved with.')
      hold(userId, key, kept)
      return { ok: true, created: made !== null }
    },

    /** Removes the cloud's copy of the diary; the one on this PC stays. */
    async resetCloud(cloud: SyncCloud): Promise<void> {
      try {
        for (const table of DIARY_TABLES) await cloud.purge(table)
        await cloud.purge('app_meta', 'key', PARAM_KEY)
      } finally {
        // However far it has come, the diary no longer counts as sent.
        beginAnew()
      }
      store._transaction(() => {
        vaults.dropOffer()
        vaults.forgetAdoption()
        forgetPassphrase()
      })
      // A purge leaves nothing that the other PCs could pull. Any new params are later than this, whatever the clocks say.
      await cloud.del('app_meta', [{ key: PARAM_KEY }], beforeAnyChange).catch(() => {})
    },

    /**
     * Whether the cloud could give this PC's whole diary back. A reset that broke off leaves nothing that a pull would
     * bring, so only asking tells of it; the key then goes. What the cloud lacks is queued.
     */
    async checkCloudCopy(cloud: SyncCloud): Promise<boolean> {
      const asked = held
      const salt = (await cloudParams(cloud))?.params.salt
      if (held === asked && salt !== held?.salt) clear()
      if (!held) return false
      const missing = await missingInCloud(store, cloud, codec)
      store._transaction(() => {
        for (const { table, id } of missing) store.changes.queue(table, { id })
      })
      return missing.length === 0
    },

    /** What the diary left here for one account means nothing to another; the cloud sends the account's own again. */
    forgetAccount(): void {
      const keys = store.changes
        .allRows('app_meta')
        .filter(({ key }) => key === PARAM_KEY || String(key).startsWith(OFFER_PREFIX))
      store.changes.applyRemote('app_meta', [], keys)
    },

    /**
     * Looks at the cloud's vault before anything is sent: a push would replace another PC's. Answers whether this PC's
     * vault has to stay home in this cycle.
     */
    async reconcileVault(cloud: SyncCloud): Promise<boolean> {
      if (!held) return false
      const answer = await cloud.pull({ [VAULT]: null, app_meta: readCursors(store)['app_meta'] ?? null }, 50)
      // A passphrase that another PC has just given up or replaced must not seal anything more.
      if (rowsOf(answer, 'app_meta').some(tellsOfReset)) {
        clear()
        return false
      }
      const params = asParams(rowsOf(answer, 'app_meta').find(({ key }) => key === PARAM_KEY))
      if (params && params.params.salt !== held.salt) {
        store.changes.applyRemote('app_meta', [rowFromCloud(params.row)])
        checkParams()
        return false
      }
      const stored = rowsOf(answer, VAULT).find((row) => !row['deleted_at'])
      const vault = stored && codec.open(VAULT, stored)
      cloudVault = vault ?? rowsOf(answer, VAULT).find((row) => row['deleted_at']) ?? null
      if (!vault) {
        vaults.forgetConflict()
        vaults.dropOffer()
        return false
      }
      const verdict = vaults.judgeVault(vault)
      if (verdict === 'conflict') {
        vaults.remember(vault)
        vaults.publishOffer()
        return true
      }
      vaults.forgetConflict()
      if (verdict === 'mine') return false
      if (verdict === 'replaced') return true
      if (verdict === 'force') store.changes.applyRemote(VAULT, [rowFromCloud(vault)])
      else vaults.settle(vault)
      vaults.dropOffer()
      return waitingRemoval(store, vault) !== undefined
    },

    /** What has to wait until every entry has come. Answers whether this PC's vault has come or gone. */
    async afterPull(cloud: SyncCloud): Promise<boolean> {
      removeRemnants(store)
      if (!cloudVault) return false
      if (cloudVault['deleted_at'] || vaults.judgeVault(cloudVault) !== 'replaced')
        return settleRemoval(store, cloud, cloudVault)
      await sendReplacement(store, cloud, codec)
      return false
    },

    vaultConflict: vaults.conflict,
    vaultOffer: vaults.bestOffer,

    adoptable(): AdoptableVault | null {
      const conflict = vaults.conflict()
      const values = conflict ? valuesOf(conflict) : vaults.bestOffer()
      return values && { ...values, source: conflict ? 'cloud' : 'offer' }
    },

    /** After the diary has taken over a vault; false when another one has turned up since. */
    resolveVaultConflict(adopted: 'offer' | 'cloud'): boolean {
      if (adopted === 'cloud') {
        vaults.forgetConflict()
        return true
      }
      if (vaults.conflict()) return false
      vaults.adopted()
      return true
    },
  }
}
