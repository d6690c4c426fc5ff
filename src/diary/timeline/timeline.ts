import { addDays, eachDayOfInterval, endOfMonth, format, startOfMonth } from 'date-fns'
import { startOfMondayWeek } from '@/dates/dates.ts'
import { htmlToPlainText } from '@/notes/noteText.ts'
import { dayOfEntry, type DiaryEntryView } from '../diaryEntry.ts'
import { entryTemplates, entryTypeOf } from '../diaryWords.ts'

const plainTexts = new WeakMap<DiaryEntryView, string>()

/** Kept for as long as the entry is: a search reads all of them at every key. */
function plainOf(entry: DiaryEntryView): string {
  const text = plainTexts.get(entry) ?? htmlToPlainText(entry.content)
  plainTexts.set(entry, text)
  return text
}

/** What the user wrote, in one line, without the words of the template. */
export function entrySummary(entry: DiaryEntryView): string {
  const lines = (text: string) => text.split('\n').map((line) => line.trim())
  const template = new Set(lines(htmlToPlainText(entryTemplates[entry.entry_type] ?? '')))
  return lines(plainOf(entry))
    .filter((line) => line && !template.has(line))
    .map((line) => line.replace(/^\d\.\s*/, '').replace(/^Why it happened:\s*/, ''))
    .filter(Boolean)
    .join(' · ')
}

export function titleOf(entry: DiaryEntryView): string {
  if (entry.locked) return 'Locked entry'
  return (
    entry.title.trim() ||
    (entry.entry_type === 'prompt' && entry.prompt) ||
    entrySummary(entry).slice(0, 70) ||
    entryTypeOf(entry.entry_type).label
  )
}

export type TimelineFilter = { readonly text: string; readonly mood: number }

export function matchesFilter(entry: DiaryEntryView, { text, mood }: TimelineFilter): boolean {
  if (mood !== 0 && entry.mood_score !== mood) return false
  const wanted = text.trim().toLowerCase()
  if (!wanted) return true
  if (entry.locked) return false
  return (
    entry.title.toLowerCase().includes(wanted) ||
    plainOf(entry).toLowerCase().includes(wanted) ||
    entry.emotions.some((feeling) => feeling.includes(wanted)) ||
    entry.tags.some((tag) => tag.includes(wanted.replace('#', '')))
  )
}

type Month = { readonly key: string; readonly label: string; readonly entries: readonly DiaryEntryView[] }

/** In the order in which the months come up. */
export function byMonth(entries: readonly DiaryEntryView[]): readonly Month[] {
  const months = new Map<string, DiaryEntryView[]>()
  for (const entry of entries) {
    const key = entry.entry_date.slice(0, 7)
    const listed = months.get(key)
    if (listed) listed.push(entry)
    else months.set(key, [entry])
  }
  return [...months].map(([key, listed]) => ({
    key,
    label: format(dayOfEntry(listed[0]!), 'MMMM yyyy'),
    entries: listed,
  }))
}

/** What the calendar shows of a month: from a Monday to a Sunday, whatever the week setting says. */
export const daysAround = (month: Date): readonly Date[] =>
  eachDayOfInterval({
    start: startOfMondayWeek(startOfMonth(month)),
    end: addDays(startOfMondayWeek(endOfMonth(month)), 6),
  })
