import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { restoreService, type CapturedRows } from '@/store/restoreService.ts'
import { deleteStatement, insertRow } from '@/platform/writeRows.ts'
import { dayActivityOperations } from './dayActivityService.ts'
import type { DiaryEntryDraft } from './diaryEntry.ts'
import type { DiaryEntryType } from './diaryWords.ts'
import { entryOperations } from './entryService.ts'
import { currentVaultFingerprint, vaultFingerprint } from './vaultCrypto.ts'
import { readVault, updateVault, VaultChangedError } from './vaultRowService.ts'

export type Sticker = {
  readonly id: string
  readonly name: string
  /** A picture as a data address. */
  readonly src: string
  readonly kind: string
  readonly created_at: string
}

const isLockedUnder = (vault: Awaited<ReturnType<typeof readVault>>): boolean =>
  vault !== null && vaultFingerprint(vault) !== currentVaultFingerprint()

export const diaryService = {
  ...entryOperations,
  ...dayActivityOperations,
  getVault: readVault,
  updateVault,

  /** Whether entries are protected. */
  hasVault: async (): Promise<boolean> => (await readVault()) !== null,

  /** Whether `addIfOpen` would leave an entry unwritten. */
  isLocked: async (): Promise<boolean> => isLockedUnder(await readVault()),

  /**
   * For writers outside the diary's own screen. False when the diary is locked: the entry then stays unwritten, since
   * it must not stand in the clear.
   */
  async addIfOpen(entry: DiaryEntryDraft): Promise<boolean> {
    const vault = await readVault()
    if (isLockedUnder(vault)) return false
    try {
      await entryOperations.save(entry, { vault: vault !== null })
      return true
    } catch (error) {
      if (error instanceof VaultChangedError) return false
      throw error
    }
  },

  /** Mean of the day's moods, which also protected entries hold in the clear. */
  async moodOf(day: string): Promise<number | null> {
    const [row] = await runQuery<{ mood: number | null }>(
      'SELECT AVG(mood_score) AS mood FROM diary_entries WHERE entry_date = ?',
      [day],
    )
    return row?.mood ?? null
  },

  /** Words of the longest entry of a kind on a day. */
  async longestEntry(type: DiaryEntryType, day: string): Promise<number> {
    const [row] = await runQuery<{ words: number | null }>(
      'SELECT MAX(word_count) AS words FROM diary_entries WHERE entry_type = ? AND entry_date = ?',
      [type, day],
    )
    return row?.words ?? 0
  },

  getStickers: () => runQuery<Sticker>('SELECT * FROM stickers ORDER BY created_at DESC'),

  async addSticker(src: string, name = 'My sticker'): Promise<string> {
    const id = newId()
    await insertRow('stickers', { id, name, src, kind: 'photo', created_at: new Date().toISOString() })
    return id
  },

  captureSticker: (id: string) => restoreService.captureRows([['stickers', 'id = ?', [id]]]),
  restoreSticker: (captured: CapturedRows) => restoreService.restoreRows(captured),
  deleteSticker: (id: string) => runTogether([deleteStatement('stickers', 'id', id)]),
}
