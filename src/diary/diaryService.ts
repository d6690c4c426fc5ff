import { dayKey } from '@/dates/dates.ts'
import { htmlToPlainText } from '@/notes/noteText.ts'
import { newId, runQuery } from '@/platform/index.ts'
import { insertRow } from '@/platform/writeRows.ts'

export type DiaryEntryType = 'free' | 'prompt' | 'gratitude' | 'evening' | 'checkin'

export type NewDiaryEntry = {
  readonly entry_type: DiaryEntryType
  readonly title: string
  /** HTML. */
  readonly content: string
  /** Today, when not given. */
  readonly entry_date?: string
}

/** As a word counts in a diary entry: whatever stands between two blanks. */
export const countWords = (html: string): number => htmlToPlainText(html).match(/\S+/g)?.length ?? 0

export const diaryService = {
  /** Whether entries are protected. Writers ask this each time: protection may have come from another PC. */
  async hasVault(): Promise<boolean> {
    const rows = await runQuery('SELECT id FROM diary_vault LIMIT 1')
    return rows.length > 0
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

  /** `vault` says that the diary is protected: an entry must then never be written in the clear. */
  async save(entry: NewDiaryEntry, { vault }: { readonly vault: boolean }): Promise<string> {
    if (vault) throw new Error('Diary is locked')
    const id = newId()
    const now = new Date().toISOString()
    await insertRow('diary_entries', {
      id,
      entry_date: entry.entry_date ?? dayKey(),
      entry_type: entry.entry_type,
      title: entry.title,
      content: entry.content,
      word_count: countWords(entry.content),
      encrypted: 0,
      created_at: now,
      updated_at: now,
    })
    return id
  },
}
