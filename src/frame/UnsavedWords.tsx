import { useEffect, useRef } from 'react'
import { closeEvent } from '@bridge/closing.ts'
import { getBridge } from '@/platform/index.ts'
import { forgetUnsavedWords, hasUnsavedWords } from '@/store/autosave.ts'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'

/** Words that could not be saved go with the window only when their writer says so. */
export function UnsavedWords() {
  const confirm = useConfirm()
  const isAsking = useRef(false)
  useEffect(() => {
    const ask = async () => {
      if (isAsking.current) return
      isAsking.current = true
      const isGivenUp = await confirm({
        title: 'Close without your last words?',
        body: 'What you typed last could not be saved. Perhaps the disk is full. While Pellmora stays open, saving is tried again.',
        tone: 'danger',
        confirmLabel: 'Close and lose them',
        cancelLabel: 'Stay',
      })
      isAsking.current = false
      if (!isGivenUp) return
      forgetUnsavedWords()
      await getBridge()?.invoke('close-app')
    }
    const hold = (event: Event) => {
      if (!hasUnsavedWords()) return
      event.preventDefault()
      void ask()
    }
    window.addEventListener(closeEvent, hold)
    return () => window.removeEventListener(closeEvent, hold)
  }, [confirm])
  return null
}
