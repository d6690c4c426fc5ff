import type { Row, SqlValue } from '@bridge/appBridge.ts'
import { dayKey, dayOfKey, parseDateValue } from '@/dates/dates.ts'
import { htmlToPlainText } from '@/notes/noteText.ts'
import { isRecord, parseJson } from '@/platform/index.ts'
import type { DiaryEntryType } from './diaryWords.ts'

/** A sticker on an entry; later ones lie on top. */
export type StickerPlacement = {
  readonly id: string
  readonly kind: 'art' | 'emoji' | 'photo'
  readonly value: string
  /** Of the centre, in percent of the editor's width. */
  readonly x: number
  /** Of the centre, in pixels from the editor's top. */
  readonly y: number
  readonly size: number
  /** Degrees, clockwise. */
  readonly rot: number
}

type EntryTexts = {
  readonly title: string
  /** HTML. */
  readonly content: string
  readonly prompt: string
}

type EntryLists = {
  readonly emotions: readonly string[]
  readonly tags: readonly string[]
  readonly stickers: readonly StickerPlacement[]
}

export type DiaryEntryView = EntryTexts &
  EntryLists & {
    readonly id: string
    readonly created_at: string
    readonly updated_at: string
    readonly entry_date: string
    readonly entry_type: DiaryEntryType
    readonly mood_score: number | null
    readonly word_count: number
    readonly encrypted: boolean
    /** Protected, and not to be read with the key at hand. Its texts and lists are empty. */
    readonly locked: boolean
    /** Locked although a key is held: it was protected with another one, or changed. */
    readonly broken: boolean
  }

export type DiaryEntryDraft = Partial<
  EntryTexts & EntryLists & Pick<DiaryEntryView, 'id' | 'entry_date' | 'entry_type' | 'mood_score'>
>

/** As a word counts in a diary entry: whatever stands between two blanks. */
export const countWords = (html: string): number => htmlToPlainText(html).match(/\S+/g)?.length ?? 0

export const isProtected = (row: Row): boolean => Boolean(row.encrypted) && Boolean(row.cipher)

/** The private part as it is stored: texts, and lists as JSON. Encrypted as a whole, or each in its own column. */
export const payloadOf = (entry: DiaryEntryDraft) => ({
  title: entry.title ?? '',
  content: entry.content ?? '',
  prompt: entry.prompt ?? '',
  emotions: JSON.stringify(entry.emotions ?? []),
  tags: JSON.stringify(entry.tags ?? []),
  stickers: JSON.stringify(entry.stickers ?? []),
})

/** What stays readable without the key: calendar, timeline and insights live on it. */
export const openColumnsOf = (entry: DiaryEntryDraft): Record<string, SqlValue> => ({
  entry_date: entry.entry_date || dayKey(),
  entry_type: entry.entry_type ?? 'free',
  mood_score: entry.mood_score ?? null,
  word_count: countWords(entry.content ?? ''),
})

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

function listOf<T>(value: unknown): readonly T[] {
  const list = typeof value === 'string' ? parseJson(value) : value
  return Array.isArray(list) ? (list as T[]) : []
}

type Access = 'readable' | 'locked' | 'broken'

export function toEntryView(row: Row, payload: unknown, access: Access = 'readable'): DiaryEntryView {
  const readable = isRecord(payload) ? payload : {}
  return {
    id: String(row.id),
    created_at: textOf(row.created_at),
    updated_at: textOf(row.updated_at),
    entry_date: dayOfKey(textOf(row.entry_date))
      ? textOf(row.entry_date)
      : dayKey(parseDateValue(textOf(row.created_at)) ?? new Date()),
    entry_type: (textOf(row.entry_type) || 'free') as DiaryEntryType,
    mood_score: Number(row.mood_score) || null,
    word_count: Number(row.word_count) || 0,
    encrypted: Boolean(row.encrypted),
    title: textOf(readable.title),
    content: textOf(readable.content),
    prompt: textOf(readable.prompt),
    emotions: listOf(readable.emotions),
    tags: listOf(readable.tags),
    stickers: listOf(readable.stickers),
    locked: access !== 'readable',
    broken: access === 'broken',
  }
}

/** Of a view, whose day is always a sound one. */
export const dayOfEntry = ({ entry_date }: Pick<DiaryEntryView, 'entry_date'>): Date => dayOfKey(entry_date)!

/** As a journal is read. Within one day they keep their order. */
export const oldestFirst = (entries: readonly DiaryEntryView[]): readonly DiaryEntryView[] =>
  entries.toSorted((a, b) => a.entry_date.localeCompare(b.entry_date))
