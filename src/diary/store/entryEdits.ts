import type { DiaryEntryView } from '../diaryEntry.ts'
import { newestFirst } from '../entryService.ts'

/** What was typed into one entry. Its text is read out of the editor only when its turn to be written comes. */
export type EntryEdit = Partial<DiaryEntryView> & { readonly body?: (() => string) | undefined }

/** Words that were kept while the diary was locked: they need no row to stand on. */
export const isWhole = (edit: EntryEdit): edit is DiaryEntryView => edit.id !== undefined

/** Whether the text itself was changed. */
export const isTyped = (edit: EntryEdit | undefined): boolean =>
  edit?.content !== undefined || edit?.body !== undefined

/** As it can be shown without asking the editor. */
export const withFields = (entry: DiaryEntryView, { body: _text, ...fields }: EntryEdit): DiaryEntryView => ({
  ...entry,
  ...fields,
})

/** With everything that was typed. */
export function withEdit(entry: DiaryEntryView, edit: EntryEdit | undefined): DiaryEntryView {
  if (!edit) return entry
  const typed = withFields(entry, edit)
  return edit.body ? { ...typed, content: edit.body() } : typed
}

/** Among the others, in the place of the one that had its id. */
export const withEntry =
  (entry: DiaryEntryView) =>
  <Rows extends { readonly entries: readonly DiaryEntryView[] }>(rows: Rows): Rows => ({
    ...rows,
    entries: [entry, ...rows.entries.filter(({ id }) => id !== entry.id)].sort(newestFirst),
  })
