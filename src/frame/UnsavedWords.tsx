import { forgetUnsavedWords, hasUnsavedWords } from '@/store/autosave.ts'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { useHeldWindow } from '@/ui/dialogs/useHeldWindow.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'

/** Words that could not be saved go with the window only when their writer says so. */
export function UnsavedWords() {
  const confirm = useConfirm()
  const asking = useInFlight()
  const ask = () =>
    asking.run(async () => {
      const isGivenUp = await confirm({
        title: 'Close without your last words?',
        body: 'What you typed last could not be saved. Perhaps the disk is full. While Pellmora stays open, saving is tried again.',
        tone: 'danger',
        confirmLabel: 'Close and lose them',
        cancelLabel: 'Stay',
        comesByItself: true,
      })
      if (isGivenUp) forgetUnsavedWords()
      return isGivenUp
    })
  useHeldWindow(hasUnsavedWords, ask)
  return null
}
