import { exportPdfDocument } from '@/platform/index.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import type { Note } from '../note.ts'
import { notesService } from '../notesService.ts'
import { autosave } from '../notesStore.ts'

const failed = 'Could not create the PDF.'

/** Prints the note as it stands on the screen, typing that is not saved yet included. */
export async function exportNote(note: Note, labels: readonly string[]): Promise<void> {
  const tell = toastSink()
  try {
    const stored = await notesService.getBody(note.id)
    const { title = note.title, body } = autosave.pending(note.id) ?? {}
    const printed = { ...note, title, content: body?.().content ?? stored?.content ?? '' }
    const { buildNotePdfHtml, notePdfName } = await import('../pdf/notePdf.ts')
    const html = await buildNotePdfHtml(printed, labels)
    const answer = await exportPdfDocument({ html, suggestedName: notePdfName(printed) })
    if (answer.ok) tell?.(answer.path ? `Saved PDF to ${answer.path}` : 'PDF ready', 'success')
    else if (!answer.cancelled) tell?.(answer.error || failed, 'error')
  } catch (error) {
    console.error('A note could not be printed:', error)
    tell?.(failed, 'error')
  }
}
