import type { BackupAnswer, RestoreAnswer, Song } from '@bridge/appBridge.ts'
import { decisionsOf } from '@bridge/groveRules.ts'
import { stampAfter } from '@bridge/stamps.ts'
import { getBridge } from '@/platform/bridge.ts'
import { isRecord, parseJson, readStored, readStoredJson, writeStored } from '@/platform/pageStorage.ts'
import { succeeds } from './succeeds.ts'
import { syncedStore } from './syncedState.ts'
import { blobFromDataUrl, dataUrlFromBlob, trackFiles } from '@/platform/trackFiles.ts'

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

async function localValues(): Promise<Record<string, string>> {
  // Values typed in the last moment must be in the rows as well.
  await syncedStore.flush()
  return Object.fromEntries(
    backupLocalKeys.flatMap((key) => {
      const text = readStored(key)
      return text === null ? [] : [[key, text]]
    }),
  )
}

export async function createBackup(): Promise<BackupAnswer | ({ readonly saved: false } & Unsupported)> {
  const bridge = getBridge()
  if (!bridge?.backupData) return { saved: false, unsupported: true }
  let answer = await bridge.backupData({ local: await localValues() })
  while (!answer.saved && answer.song !== undefined)
    answer = await bridge.backupData({ reply: await readSong(answer.song) })
  return answer
}

async function readSong(id: string): Promise<string | null> {
  const file = await trackFiles.get(id)
  return file ? dataUrlFromBlob(file) : null
}

/** After a restore the page must reload: its stores still hold what was there before. */
export async function restoreBackup(
  copy?: string,
): Promise<RestoreAnswer | ({ readonly restored: false } & Unsupported)> {
  const bridge = getBridge()
  if (!bridge?.restoreData) return { restored: false, unsupported: true }
  let answer = await bridge.restoreData({ local: await localValues(), copy })
  while (!answer.restored && answer.song !== undefined)
    answer = await bridge.restoreData({ reply: await keepSong(answer.song) })
  if (answer.restored) await takeRestoredValues(answer.local ?? {})
  return answer
}

/** Answers whether there was room. A song that cannot be read takes none, and leaves the list. */
async function keepSong({ id, src }: Song): Promise<boolean> {
  const file = await blobFromDataUrl(src).catch(() => null)
  return file === null || succeeds(trackFiles.put(id, file))
}

/** Friends see what they see now. Only where no setting was ever chosen does it go by the backup. */
function withDecisions(restored: string): string {
  const [settings, now] = [parseJson(restored), readStoredJson('app-settings')]
  if (!isRecord(settings) || !isRecord(now) || !isRecord(now.grove)) return restored
  const decisions = decisionsOf(now.grove)
  const hasChosen = Boolean(readStored('app-settings-at'))
  // Grove is switched off on each PC by itself, which leaves no stamp.
  const kept = hasChosen ? decisions : decisions.enabled === false && { enabled: false }
  return JSON.stringify({ ...settings, grove: { ...(settings.grove as object), ...kept } })
}

/** What a restored backup brings to page storage. Does no harm when it is done twice, as after a kill. */
export async function takeRestoredValues(local: Readonly<Record<string, unknown>>): Promise<void> {
  const written: string[] = []
  for (const key of backupLocalKeys) {
    const text = Object.hasOwn(local, key) ? local[key] : undefined
    if (typeof text !== 'string') continue
    if (writeStored(key, key === 'app-settings' ? withDecisions(text) : text)) written.push(key)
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
  await getBridge()
    ?.pageValuesTaken?.()
    .catch((error: unknown) => console.error('The restored values are taken again at the next start:', error))
}
