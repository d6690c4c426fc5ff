import { countLabel } from '@/dates/dates.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import type { Confirm } from '@/ui/dialogs/confirm.tsx'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { diaryService, type Sticker } from '../diaryService.ts'
import { diaryStore } from '../store/diaryStore.ts'

const countEntries = (entries: readonly DiaryEntryView[]) => countLabel(entries.length, 'entry', 'entries')

/** Where the photo is missing once it is gone. Empty when it is on no entry. */
function lossOfPhoto(id: string, entries: readonly DiaryEntryView[]): string {
  const showing = entries.filter(({ stickers }) =>
    stickers.some(({ kind, value }) => kind === 'photo' && value === id),
  )
  const unread = entries.filter(({ locked }) => locked)
  const words = [
    showing.length > 0 && `It is on ${countEntries(showing)}, and goes from there, too.`,
    unread.length > 0 && `${countEntries(unread)} can't be opened on this PC, and may show it.`,
  ]
  return words.filter(Boolean).join(' ')
}

export async function deletePhoto({ id }: Sticker, confirm: Confirm): Promise<void> {
  try {
    const entries = await diaryStore.readAll()
    // Once the diary has locked, nobody can say what would be lost.
    if (!diaryStore.state.getState().loaded) return
    const loss = lossOfPhoto(id, entries)
    const isSure =
      !loss ||
      (await confirm({
        title: 'Delete this sticker?',
        body: loss,
        tone: 'danger',
        confirmLabel: 'Delete sticker',
        cancelLabel: 'Keep it',
      }))
    if (!isSure) return
    const captured = await diaryService.captureSticker(id)
    await changeWithUndo({
      message: 'Sticker deleted.',
      change: () => diaryService.deleteSticker(id),
      restore: () => diaryService.restoreSticker(captured),
    })
  } catch {
    toastSink()?.('Could not delete the sticker.', 'error')
  }
}
