import { joinCopies } from '@bridge/joinCopies.ts'
import { justAfter } from '@bridge/stamps.ts'
import type { SettingsPayload } from '@bridge/status.ts'
import { isRecord } from '@bridge/isRecord.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { soundJson } from './cloudValues.ts'
import { defaultOf, meet } from './meeting.ts'
import { textOf } from './syncedTables.ts'
import { keepState, parsedState } from './syncState.ts'
import type { SyncCloud } from './transport.ts'

const TABLE = 'user_settings'

/** `sentAt` is the stamp of the last payload that went up without an answer. */
type Pending = { readonly data: SettingsPayload['data']; readonly at: string; readonly sentAt?: string }

const pendingSettings = (store: DatabaseManager): Pending | null =>
  parsedState<Pending>(store, 'settings_pending')

/** The account's settings as this PC knew them last. */
const heard = (store: DatabaseManager): SettingsPayload | null =>
  parsedState<SettingsPayload>(store, 'settings_remote')

export const hasPending = (store: DatabaseManager): boolean => pendingSettings(store) !== null

/** The newest settings that this PC knows of, for its pages. */
export function remote(store: DatabaseManager): SettingsPayload | null {
  const pending = pendingSettings(store)
  return pending ? { data: pending.data, updatedAt: pending.at } : heard(store)
}

/**
 * Takes the user's settings for the next cycle; false when they are not newer than those taken before. `before` is what
 * the page held when the user changed them: what has come since then stays.
 */
export function queue(store: DatabaseManager, data: unknown, at: unknown, before?: unknown): boolean {
  if (typeof data !== 'object' || data === null || typeof at !== 'string') return false
  const newest = remote(store)
  const take = (next: object) => keepState(store, 'settings_pending', { ...pendingSettings(store), ...next })
  if (newest && isRecord(before) && newest.updatedAt > textOf(before['updatedAt'])) {
    const joined = joinCopies({ base: before['data'], ours: data, theirs: newest.data }, 'ours')
    take({ data: joined, at: justAfter(at, newest.updatedAt) })
  } else if (at > (newest?.updatedAt ?? '')) take({ data, at })
  else return false
  return true
}

/** Answers how many payloads went up: one or none. */
export async function pushStep(store: DatabaseManager, cloud: SyncCloud): Promise<number> {
  const pending = pendingSettings(store)
  if (!pending) return 0
  const { data, at } = pending
  keepState(store, 'settings_pending', { data, at, sentAt: at })
  await cloud.pushSettings(soundJson(data), at)
  store._transaction(() => {
    keepState(store, 'settings_remote', { data, updatedAt: at })
    // Newer ones may have come meanwhile.
    if (pendingSettings(store)?.at === at) keepState(store, 'settings_pending', null)
  })
  return 1
}

type Shown = { readonly grove?: { readonly visibility?: Readonly<Record<string, unknown>> } }

/**
 * What the account hides from friends stays hidden when a PC joins it. A tick there may have come with an old backup, and
 * the default says nothing: whoever took a tick away has often only come back to it.
 */
function withHidden(joined: unknown, account: Shown): unknown {
  const hidden = Object.entries(account.grove?.visibility ?? {}).filter(([, isShown]) => isShown === false)
  if (hidden.length === 0) return joined
  const { grove, ...others } = joined as Shown
  const visibility = { ...grove?.visibility, ...Object.fromEntries(hidden) }
  return { ...others, grove: { ...grove, visibility } }
}

/** Whether newer settings have come from the cloud. Those that wait here are joined with them. */
export async function pullStep(store: DatabaseManager, cloud: SyncCloud): Promise<boolean> {
  const answer = await cloud.pull({ [TABLE]: store.getSyncState('settings_cursor') }, 1)
  const rows = answer[TABLE]
  const row: unknown = Array.isArray(rows) ? rows[0] : undefined
  if (!isRecord(row)) return false
  return store._transaction(() => {
    keepState(store, 'settings_cursor', textOf(row['synced_at']))
    const theirs = { value: row['data'], at: textOf(row['updated_at']) }
    const known = heard(store)
    if (row['deleted_at'] || !isRecord(theirs.value) || (known?.updatedAt ?? '') >= theirs.at) return false
    keepState(store, 'settings_remote', { data: theirs.value, updatedAt: theirs.at })

    const pending = pendingSettings(store)
    if (!pending) return true
    if (pending.sentAt === theirs.at) return false
    const ours = { value: pending.data, at: pending.at }
    const joined = meet(store, { usual: defaultOf(store, 'settings'), heard: known?.data, ours, theirs })
    const data = known ? joined.value : withHidden(joined.value, theirs.value)
    keepState(store, 'settings_pending', joined === theirs ? null : { data, at: joined.at })
    return true
  })
}

/** Before another account begins here. Where the data stay, so do the settings, until they meet that account's. */
export function forget(store: DatabaseManager, { keepsData = false } = {}): void {
  const ours = keepsData ? remote(store) : null
  keepState(store, 'settings_pending', ours && { data: ours.data, at: ours.updatedAt })
  for (const key of ['settings_cursor', 'settings_remote']) keepState(store, key, null)
}
