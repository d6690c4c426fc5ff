import type { DiaryEntryView } from '../diaryEntry.ts'
import { diaryService } from '../diaryService.ts'
import { DIARY_LOCKED_ENTRY } from '../entryService.ts'
import { decryptJsonWith, encryptJsonWith, getVaultKey } from '../vaultCrypto.ts'

const makeKey = (): Promise<CryptoKey> =>
  crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])

type Kept = { readonly sealed: string; readonly key: CryptoKey | null }

async function save(entry: DiaryEntryView, options: { readonly vault: boolean }): Promise<void> {
  try {
    await diaryService.save(entry, options)
  } catch (error) {
    if ((error as { code?: unknown }).code !== DIARY_LOCKED_ENTRY) throw error
    // The row is under the old key: the words get a row of their own.
    const { id: _unreadable, ...words } = entry
    await diaryService.save(words, options)
  }
}

/**
 * Entries whose last words could not be written before the diary was locked. They wait in memory, sealed, for the next
 * time the diary is open.
 */
export function createKeptEntries() {
  const kept = new Map<string, Kept>()
  return {
    /** `keyGoes` says that no key of the diary will open it later; this memory then has one of its own. */
    async keep(entry: DiaryEntryView, { keyGoes }: { readonly keyGoes: boolean }): Promise<void> {
      const held = keyGoes ? null : getVaultKey()
      const own = held ? null : await makeKey()
      kept.set(entry.id, { sealed: await encryptJsonWith((held ?? own)!, entry), key: own })
    },

    /** For an entry that has been written with these words and newer ones. */
    forget: (id: string): void => void kept.delete(id),

    /** Writes them now that the diary is open. Answers those that the disk still refuses; they stay kept. */
    async putBack(options: { readonly vault: boolean }): Promise<readonly DiaryEntryView[]> {
      const refused: DiaryEntryView[] = []
      for (const [id, waiting] of kept) {
        const key = waiting.key ?? getVaultKey()
        if (!key) continue
        const entry = (await decryptJsonWith(key, waiting.sealed)) as DiaryEntryView
        try {
          await save(entry, options)
          if (kept.get(id) === waiting) kept.delete(id)
        } catch {
          refused.push(entry)
        }
      }
      return refused
    },
  }
}
