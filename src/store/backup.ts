import type { BackupAnswer, RestoreAnswer } from '@bridge/appBridge.ts'
import { stampAfter } from '@bridge/stamps.ts'
import { getBridge } from '@/platform/bridge.ts'
import { isRecord, readStored, readStoredJson, writeStored } from '@/platform/pageStorage.ts'
import { syncedStore } from './syncedState.ts'
import { withTrackBytes, withTracksKept } from '@/platform/trackFiles.ts'

/** What a backup carries of page storage. The other synced values travel as rows of the database. */
export const backupLocalKeys = [
  'user-profile',
  'app-settings',
  'theme',
  'accent',
  'accent_custom',
  'task_categories_v2',
  'focus_daily_goal',
  'focus_history',
  'focus_parking_lot',
  'habits_intro_seen',
  'pellmora_user',
] as const

type Unsupported = { readonly unsupported: true }

export async function createBackup(): Promise<BackupAnswer | ({ readonly saved: false } & Unsupported)> {
  const bridge = getBridge()
  if (!bridge?.backupData) return { saved: false, unsupported: true }
  // Values typed in the last moment must be in the rows as well.
  await syncedStore.flush()
  const local: Record<string, string> = {}
  for (const key of backupLocalKeys) {
    const text = readStored(key)
    if (text !== null) local[key] = key === 'app-settings' ? await withTrackBytes(text) : text
  }
  return bridge.backupData({ local })
}

/** After a restore the page must reload: its stores still hold what was there before. */
export async function restoreBackup(): Promise<RestoreAnswer | ({ readonly restored: false } & Unsupported)> {
  const bridge = getBridge()
  if (!bridge?.restoreData) return { restored: false, unsupported: true }
  const answer = await bridge.restoreData()
  if (answer.restored) await takeRestoredValues(answer.local ?? {})
  return answer
}

async function takeRestoredValues(local: Readonly<Record<string, unknown>>): Promise<void> {
  const written: string[] = []
  for (const key of backupLocalKeys) {
    const text = Object.hasOwn(local, key) ? local[key] : undefined
    if (typeof text !== 'string') continue
    const kept = writeStored(key, key === 'app-settings' ? await withTracksKept(text) : text)
    if (kept) written.push(key)
    else console.error(`Could not restore "${key}" into page storage.`)
  }
  // Restored values are the newest there are; with older stamps the cloud would take them back.
  const now = new Date().toISOString()
  const stamps = readStoredJson('syncedStore:at')
  const fresh = Object.fromEntries(written.map((key) => [key, now]))
  writeStored('syncedStore:at', JSON.stringify({ ...(isRecord(stamps) ? stamps : {}), ...fresh }))
  if (written.includes('app-settings'))
    writeStored('app-settings-at', stampAfter(readStored('app-settings-at') ?? '', now))
  await syncedStore.adoptRows(written)
}
