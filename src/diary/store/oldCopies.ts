import { readOldDiaries, sealOldDiary } from '@/platform/index.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { payloadOf, toEntryView } from '../diaryEntry.ts'
import { encryptJsonWith, getVaultKey } from '../vaultCrypto.ts'
import type { DiaryVault } from '../vaultRowService.ts'

/** Locks the diary in the copies that a restore or a damaged file has left. Answers the files that stay readable. */
async function sealAll({ wrapped_rec }: DiaryVault, key: CryptoKey): Promise<readonly string[]> {
  const left: string[] = []
  for (const { file, entries } of await readOldDiaries())
    try {
      if (!entries) throw new Error('It cannot be read')
      const sealed = entries.map(async (row) => ({
        id: String(row.id),
        cipher: await encryptJsonWith(key, payloadOf(toEntryView(row, row))),
      }))
      await sealOldDiary({ file, wrappedKey: wrapped_rec, entries: await Promise.all(sealed) })
    } catch {
      left.push(file)
    }
  return left
}

export function createOldCopies() {
  /** The vault and PIN that they were last locked with. */
  let lockedWith = ''
  return {
    /** For an open, protected diary: once for each vault and PIN, and at the next start when it fails. */
    async seal(vault: DiaryVault): Promise<void> {
      // The diary may be locked again before this is done.
      const key = getVaultKey()
      if (!key || lockedWith === vault.wrapped_pin) return
      lockedWith = vault.wrapped_pin
      const left = await sealAll(vault, key).catch((error: unknown) => {
        console.error('Old copies of the diary could not be read:', error)
        lockedWith = ''
        return []
      })
      if (left.length > 0)
        toastSink()?.(
          `Old copies in the data folder may still show your diary: ${left.join(', ')}. Pellmora tries again later; delete them if you no longer need them.`,
          'error',
        )
    },
  }
}
