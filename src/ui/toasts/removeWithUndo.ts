import { playCue } from '@/sound/cues.ts'
import { toastSink, undoToastDuration } from './toastSink.ts'

export type RemoveWithUndoOptions = {
  readonly remove: () => unknown
  readonly restore: () => unknown
  readonly message: string
  readonly undoLabel?: string
  /** Shown after a good Undo. */
  readonly restoredMessage?: string | undefined
  readonly onRestored?: (() => unknown) | undefined
  readonly duration?: number
}

/**
 * Removes at once and offers Undo in a toast. Resolves as soon as the toast is up; rejects, without a toast, when the
 * removal fails.
 */
export async function removeWithUndo({
  remove,
  restore,
  message,
  undoLabel = 'Undo',
  restoredMessage,
  onRestored,
  duration = undoToastDuration,
}: RemoveWithUndoOptions): Promise<true> {
  await remove()
  const show = toastSink()
  if (!show) return true

  let used = false
  const undo = async () => {
    if (used) return
    used = true
    playCue('undo')
    try {
      await restore()
      await onRestored?.()
      if (restoredMessage) show(restoredMessage, 'success')
    } catch {
      show('Could not undo that. Nothing was changed.', 'error')
    }
  }
  show(message, 'info', { duration, action: { label: undoLabel, onClick: () => void undo() } })
  return true
}
