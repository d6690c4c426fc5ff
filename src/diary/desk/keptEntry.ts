import type { DiaryEntryView } from '../diaryEntry.ts'
import { diaryService } from '../diaryService.ts'
import { DIARY_LOCKED_ENTRY } from '../entryService.ts'
import { decryptJsonWith, encryptJsonWith, getVaultKey } from '../vaultCrypto.ts'

const makeKey = (): Promise<CryptoKey> =>
  crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])

/**
 * An entry whose last words could not be written before the diary was locked. It waits in memory, sealed, for the next
 * time the diary is open.
 */
export function createKeptEntry() {
  let kept: { readonly sealed: string; readonly key: CryptoKey | null } | null = null
  return {
    /** `keyGoes` says that no key of the diary will open it later; this memory then has one of its own. */
    async keep(entry: DiaryEntryView, { keyGoes }: { readonly keyGoes: boolean }): Promise<void> {
      const held = keyGoes ? null : getVaultKey()
      const own = held ? null : await makeKey()
      kept = { sealed: await encryptJsonWith((held ?? own)!, entry), key: own }
    },

    /** Writes it now that the diary is open; it stays kept when that fails. */
    async putBack(options: { readonly vault: boolean }): Promise<void> {
      const key = kept && (kept.key ?? getVaultKey())
      if (!kept || !key) return
      const waiting = kept
      const entry = (await decryptJsonWith(key, waiting.sealed)) as DiaryEntryView
      try {
        await diaryService.save(entry, options)
      } catch (error) {
        if ((error as { code?: unknown }).code !== DIARY_LOCKED_ENTRY) throw error
        // The row is under the old key: the words get a row of their own.
        const { id: _unreadable, ...words } = entry
        await diaryService.save(words, options)
      }
      if (kept === waiting) kept = null
    },
  }
}
