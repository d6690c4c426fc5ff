import { isRecord, newId, readStoredJson, writeStored } from '@/platform/index.ts'
import { watchUnsaved } from '@/store/autosave.ts'
import { openColumnsOf, payloadOf, type DiaryEntryView } from '../diaryEntry.ts'
import { diaryService } from '../diaryService.ts'
import { decryptJsonWith, encryptJsonWith, getVaultKey } from '../vaultCrypto.ts'

const makeKey = (): Promise<CryptoKey> =>
  crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])

/** `key` is null where the diary's own key opens it. */
type Kept = { readonly sealed: string; readonly at: string; readonly key: CryptoKey | null }

const storageKey = 'diary_unsaved'
/** Page storage is small, and others need it too. */
const longestStored = 500_000

function readKept(): Map<string, Kept> {
  const stored = readStoredJson(storageKey)
  return new Map(
    Object.entries(isRecord(stored) ? stored : {}).flatMap(([id, kept]) =>
      isRecord(kept) ? [[id, { sealed: String(kept.sealed), at: String(kept.at), key: null }]] : [],
    ),
  )
}

const wordsOf = (entry: DiaryEntryView): string => JSON.stringify([openColumnsOf(entry), payloadOf(entry)])

/**
 * Entries whose last words could not be written before the diary was locked. They wait, sealed, for the next time the
 * diary is open, also after a restart.
 */
export function createKeptEntries() {
  const kept = readKept()
  const taken = new Set<Kept>()
  /** Since the start, for which a window that closes asks: the disk that refused them may refuse page storage, too. */
  const refused = new Set<string>()
  watchUnsaved(refused, () => refused.clear())
  const store = () => {
    const lasting = [...kept].filter(([, { key, sealed }]) => !key && sealed.length < longestStored)
    writeStored(
      storageKey,
      JSON.stringify(Object.fromEntries(lasting.map(([id, { sealed, at }]) => [id, { sealed, at }]))),
    )
  }
  const forget = (id: string) => {
    refused.delete(id)
    if (kept.delete(id)) store()
  }
  return {
    /** `keyGoes` says that no key of the diary will open it later; this memory then has one of its own. */
    async keep(entry: DiaryEntryView, { keyGoes }: { readonly keyGoes: boolean }): Promise<void> {
      const at = new Date().toISOString()
      const held = keyGoes ? null : getVaultKey()
      const own = held ? null : await makeKey()
      kept.set(entry.id, { sealed: await encryptJsonWith((held ?? own)!, entry), at, key: own })
      refused.add(entry.id)
      store()
    },

    /** For an entry that has been written with these words and newer ones. */
    forget,

    /** Opens them now that the diary is open, each once. They stay kept until they have been written. */
    async take(): Promise<readonly DiaryEntryView[]> {
      const opened: DiaryEntryView[] = []
      for (const [id, waiting] of kept) {
        const key = waiting.key ?? getVaultKey()
        const words =
          key && !taken.has(waiting) && (await decryptJsonWith(key, waiting.sealed).catch(() => null))
        if (!words) continue
        const entry = words as DiaryEntryView
        const row = await diaryService.getEntry(id)
        // Somebody has written there since, or under another key: these words get a row of their own.
        const isOthers = row !== null && (row.locked || row.updated_at > waiting.at)
        if (isOthers && !row.locked && wordsOf(row) === wordsOf(entry)) {
          forget(id)
          continue
        }
        taken.add(waiting)
        refused.delete(id)
        const own = isOthers ? newId() : id
        kept.delete(id)
        kept.set(own, waiting)
        opened.push({ ...entry, id: own })
      }
      if (opened.length > 0) store()
      return opened
    },
  }
}
