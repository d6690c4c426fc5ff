import { exportPdfDocument } from '@/platform/index.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { FileDown } from '@/ui/icons/icons.tsx'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import type { Note } from '../note.ts'
import { notesService } from '../notesService.ts'
import { autosave } from '../notesStore.ts'
import { labelsOfNote, useNoteRows } from '../useNoteRows.ts'

async function exportNote(note: Note, labels: readonly string[]): Promise<void> {
  const { buildNotePdfHtml, notePdfName } = await import('../pdf/notePdf.ts')
  const stored = await notesService.getBody(note.id)
  // What was typed a moment ago may not be stored yet.
  const typed = autosave.pending(note.id)
  const shown = { ...note, title: typed?.title ?? note.title, content: '', ...stored, ...typed?.body?.() }
  const answer = await exportPdfDocument({
    html: await buildNotePdfHtml(shown, labels),
    suggestedName: notePdfName(shown),
  })
  if (answer.ok) toastSink()?.(answer.path ? `Saved PDF to ${answer.path}` : 'PDF ready', 'success')
  else if (!answer.cancelled) toastSink()?.(answer.error || 'Could not create the PDF.', 'error')
}

export function NotePdfButton({ note }: { readonly note: Note }) {
  const { labels, labelsOf } = useNoteRows()
  const { run, isBusy } = useInFlight()
  const names = labelsOfNote(labels, labelsOf.get(note.id)).map(({ name }) => name)
  return (
    <IconButton
      size="sm"
      label="Export as PDF"
      icon={FileDown}
      disabled={isBusy()}
      onClick={() =>
        void run(() =>
          exportNote(note, names).catch(() => toastSink()?.('Could not create the PDF.', 'error')),
        )
      }
    />
  )
}
