import { htmlToPlainText } from '@/notes/noteText.ts'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { entryTemplates } from '../diaryWords.ts'

const hasPicture = (html: string): boolean => /<img\b|data-sketch/i.test(html)

/** Nothing of it was written by the user: it goes when they move on, and stays out of exports. */
export function isPristineEntry(entry: DiaryEntryView): boolean {
  if (entry.locked || entry.mood_score || entry.title.trim() || hasPicture(entry.content)) return false
  if (entry.stickers.length + entry.tags.length + entry.emotions.length > 0) return false
  return htmlToPlainText(entry.content) === htmlToPlainText(entryTemplates[entry.entry_type] ?? '')
}
