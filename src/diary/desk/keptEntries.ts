import { isRecord, readStoredJson, writeStored } from '@/platform/index.ts'
import { payloadOf, type DiaryEntryView } from '../diaryEntry.ts'
import { diaryService } from '../diaryService.ts'
import { DIARY_LOCKED_ENTRY } from '../entryService.ts'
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

const wordsOf = (entry: DiaryEntryView): string => JSON.stringify(payloadOf(entry))

async function save(entry: DiaryEntryView, at: string, options: { readonly vault: boolean }): Promise<void> {
  const { id: _taken, ...words } = entry
  const row = await diaryService.getEntry(entry.id)
  const isNewer = row !== null && row.updated_at > at
  if (isNewer && wordsOf(row) === wordsOf(entry)) return
  // Somebody has written there since: these words get a row of their own.
  try {
    await diaryService.save(isNewer ? words : entry, options)
  } catch (error) {
    if ((error as { code?: unknown }).code !== DIARY_LOCKED_ENTRY) throw error
    // The row is under another key.
    await diaryService.save(words, options)
  }
}

/**
 * Entries whose last words could not be written before the diary was locked. They wait, sealed, for the next time the
 * diary is open, also after a restart.
 */
export function createKeptEntries() {
  const kept = readKept()
  const store = () => {
    const lasting = [...kept].filter(([, { key, sealed }]) => !key && sealed.length < longestStored)
    writeStored(
      storageKey,
      JSON.stringify(Object.fromEntries(lasting.map(([id, { sealed, at }]) => [id, { sealed, at }]))),
    )
  }
  const forget = (id: string) => {
    if (kept.delete(id)) store()
  }
  return {
    /** `keyGoes` says that no key of the diary will open it later; this memory then has one of its own. */
    async keep(entry: DiaryEntryView, { keyGoes }: { readonly keyGoes: boolean }): Promise<void> {
      const at = new Date().toISOString()
      const held = keyGoes ? null : getVaultKey()
      const own = held ? null : await makeKey()
      kept.set(entry.id, { sealed: await encryptJsonWith((held ?? own)!, entry), at, key: own })
      store()
    },

    /** For an entry that has been written with these words and newer ones. */
    forget,

    /** Writes them now that the diary is open. Answers those that the disk still refuses; they stay kept. */
    async putBack(options: { readonly vault: boolean }): Promise<readonly DiaryEntryView[]> {
      const refused: DiaryEntryView[] = []
      for (const [id, waiting] of kept) {
        const key = waiting.key ?? getVaultKey()
        const entry = key && (await decryptJsonWith(key, waiting.sealed).catch(() => null))
        if (!entry) continue
        try {
          await save(entry as DiaryEntryView, waiting.at, options)
          if (kept.get(id) === waiting) forget(id)
        } catch {
          refused.push(entry as DiaryEntryView)
        }
      }
      return refused
    },
  }
}
