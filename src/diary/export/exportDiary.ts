import { countLabel, dayKey } from '@/dates/dates.ts'
import { exportPdfDocument, saveTextDocument } from '@/platform/index.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { diaryStore } from '../store/diaryStore.ts'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { isPristineEntry } from '../entry/pristine.ts'
import { isVaultUnlocked } from '../vaultCrypto.ts'

export type ExportScope = 'current' | 'month' | 'year' | 'all' | 'range'
export type ExportFormat = 'pdf' | 'md' | 'html'
export type ExportChoice = {
  readonly scope: ExportScope
  readonly format: ExportFormat
  /** White paper without lines. */
  readonly plain: boolean
  readonly from: string
  readonly to: string
}

/** Day keys of the same month begin with the same seven characters. */
export const isInScope = (day: string, scope: 'year' | 'month', today: string): boolean =>
  day.startsWith(today.slice(0, scope === 'year' ? 4 : 7))

type Selectable = Pick<DiaryEntryView, 'id' | 'entry_date' | 'locked'>

/** What cannot be read here is never part of a file. */
export function entriesOf<Entry extends Selectable>(
  entries: readonly Entry[],
  { scope, from, to }: Pick<ExportChoice, 'scope' | 'from' | 'to'>,
  today: string,
  openId?: string,
): readonly Entry[] {
  const isWanted = ({ id, entry_date: day }: Entry): boolean => {
    if (scope === 'current') return id === openId
    if (scope === 'month' || scope === 'year') return isInScope(day, scope, today)
    return scope === 'all' || (from <= day && day <= to)
  }
  return entries.filter((entry) => !entry.locked && isWanted(entry))
}

type Outcome = { readonly isSaved: boolean; readonly path?: string | undefined }

async function savePdf(
  entries: readonly DiaryEntryView[],
  { scope, plain }: ExportChoice,
  today: string,
  name: string,
): Promise<Outcome> {
  const { buildDiaryPdfHtml } = await import('./diaryPdf.ts')
  const { photos } = diaryStore.state.getState()
  const day = scope === 'current' ? entries[0]!.entry_date : today
  const answer = await exportPdfDocument({
    html: await buildDiaryPdfHtml({ entries, photos, name, plain }),
    suggestedName: `My diary ${day}.pdf`,
  })
  if (answer.ok) return { isSaved: true, path: answer.path }
  if (!answer.cancelled) toastSink()?.(answer.error || 'Could not create the PDF.', 'error')
  return { isSaved: false }
}

async function saveText(
  entries: readonly DiaryEntryView[],
  { scope, format }: ExportChoice,
  today: string,
): Promise<Outcome> {
  const { buildDiaryHtml, buildDiaryMarkdown } = await import('./diaryText.ts')
  const isPage = format === 'html'
  const answer = await saveTextDocument({
    content: isPage ? buildDiaryHtml(entries) : buildDiaryMarkdown(entries),
    defaultName: `diary-${scope}-${today}.${format}`,
    filters: [{ name: isPage ? 'Web page' : 'Markdown', extensions: [format] }],
    mime: isPage ? 'text/html' : 'text/markdown',
  })
  if (answer.saved) return { isSaved: true, path: answer.filePath }
  if (answer.error !== undefined) toastSink()?.(`Could not save the file. ${answer.error}`.trim(), 'error')
  return { isSaved: false }
}

/** Answers whether a file was written. */
export async function exportDiary(choice: ExportChoice, name: string): Promise<boolean> {
  const toast = toastSink()
  const { vault, isOpen } = diaryStore.state.getState()
  if (vault && !(isOpen && isVaultUnlocked())) {
    toast?.('Unlock your diary to export it.', 'info')
    return false
  }
  await diaryStore.flushSave()
  const entries = await diaryStore.readAll()
  const today = dayKey()
  const openId = diaryStore.state.getState().entry?.id
  const chosen = entriesOf(entries, choice, today, openId).filter((one) => !isPristineEntry(one))
  if (chosen.length === 0) {
    toast?.('No entries to export for that choice.', 'info')
    return false
  }
  try {
    const { isSaved, path } = await (choice.format === 'pdf'
      ? savePdf(chosen, choice, today, name)
      : saveText(chosen, choice, today))
    const count = countLabel(chosen.length, 'entry', 'entries')
    if (isSaved) toast?.(`Saved ${count}${path ? ` to ${path}` : ''}`, 'success')
    return isSaved
  } catch {
    toast?.(choice.format === 'pdf' ? 'Could not create the PDF.' : 'Could not save the file.', 'error')
    return false
  }
}
