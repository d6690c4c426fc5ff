import type { SyncBridge, SyncResult, Unsubscribe } from '@bridge/appBridge.ts'
import {
  syncOff,
  type DecisionAnswer,
  type Force,
  type ServiceFailure,
  type SettingsPayload,
  type SyncStatus,
} from '@bridge/status.ts'
import { getBridge } from './bridge.ts'

export const offlineSyncStatus = syncOff

const unavailable: ServiceFailure = {
  ok: false,
  error: { code: 'unavailable', message: 'Sync works in the desktop app.' },
}
const failed: ServiceFailure = { ok: false, error: { code: 'unknown', message: 'Something went wrong.' } }

type Call<T> = (sync: Partial<SyncBridge>) => Promise<T> | undefined

/** The answer of a group member; `missing` without it, `thrown` when it rejects. */
async function ask<T, Fallback>(
  call: Call<T>,
  missing: Fallback,
  thrown: Fallback = missing,
): Promise<T | Fallback> {
  try {
    return (await call(getBridge()?.sync ?? {})) ?? missing
  } catch {
    return thrown
  }
}

const askStatus = (call: Call<SyncStatus>) => ask(call, offlineSyncStatus)
const askService = <T extends object>(call: Call<SyncResult<T>>): Promise<SyncResult<T>> =>
  ask<SyncResult<T>, ServiceFailure>(call, unavailable, failed)

/** The page's client of the sync service. It never rejects. */
export const syncApi = {
  status: () => askStatus((sync) => sync.status?.()),
  now: () => askStatus((sync) => sync.now?.()),
  decide: (choice: string, force?: Force): Promise<DecisionAnswer> =>
    askStatus((sync) => sync.decide?.(choice, force)),
  signOut: ({ wipe = false, force = false }: { wipe?: boolean; force?: Force } = {}) =>
    askService((sync) => sync.signOut?.(force ? { wipe, force } : { wipe })),
  setDiaryPassphrase: (passphrase: string) => askService((sync) => sync.setDiaryPassphrase?.(passphrase)),
  clearDiaryPassphrase: () => askStatus((sync) => sync.clearDiaryPassphrase?.()),
  resetDiaryCloud: () => askService((sync) => sync.resetDiaryCloud?.()),
  getVaultConflict: () => ask((sync) => sync.getVaultConflict?.(), null),
  resolveVaultConflict: (options: Record<string, unknown>) =>
    askStatus((sync) => sync.resolveVaultConflict?.(options)),
  pushSettings: async (
    data: Record<string, unknown>,
    at: string,
    before?: SettingsPayload,
  ): Promise<boolean> => Boolean(await ask((sync) => sync.pushSettings?.(data, at, before), false)),
  tellDefault: (name: string, value: object) => ask((sync) => sync.tellDefault?.(name, value), undefined),
  getSettings: async (): Promise<SettingsPayload | null> =>
    (await ask((sync) => sync.getSettings?.(), null)) || null,
}

export const getDeviceId = async (): Promise<string | null> =>
  (await ask((sync) => sync.deviceId?.(), null)) || null

const notListening: Unsubscribe = () => {}

export const onSyncStatus = (listener: (status: SyncStatus) => void): Unsubscribe =>
  getBridge()?.sync?.onStatus?.(listener) ?? notListening
/** The names of the tables that a pull wrote; "*" stands for all of them, after a sign-out that removed the data. */
export const onSyncApplied = (listener: (tables: readonly string[]) => void): Unsubscribe =>
  getBridge()?.sync?.onApplied?.(listener) ?? notListening
export const onSyncSettings = (listener: (payload: SettingsPayload) => void): Unsubscribe =>
  getBridge()?.sync?.onSettings?.(listener) ?? notListening
export const onNeedsDecision = (
  listener: (payload: { readonly email: string | null }) => void,
): Unsubscribe => getBridge()?.sync?.onNeedsDecision?.(listener) ?? notListening
