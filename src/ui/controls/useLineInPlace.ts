import { useEffectEvent, useLayoutEffect, useRef, useState, type KeyboardEvent } from 'react'
import { flushSync } from 'react-dom'
import { oneLine } from '@/dates/dates.ts'
import { useEscape } from '../dialogs/useEscape.ts'
import { useHeldWindow } from '../dialogs/useHeldWindow.ts'
import { useLatest } from '../page/useLatest.ts'
import { savedOrTold } from '../toasts/savedOrTold.ts'

export type LineOptions = {
  readonly value: string
  /** Called with what somebody has written in its place, without blanks around it. As in `savedOrTold`. */
  readonly onSave: (text: string) => unknown
  readonly onClose: () => void
}

/**
 * A field that stands for a moment in the place of the words it changes. What was changed is saved when the field is left,
 * whatever takes it away; only Escape gives it up. It stays until that is saved. What was not changed still follows what
 * others write. Words in the place of none may become something new when they are saved: half of them never are.
 */
export function useLineInPlace({ value: stored, onSave, onClose }: LineOptions) {
  const value = oneLine(stored)
  /** `from` is what somebody began with, or has saved since. */
  const [typed, setTyped] = useState({ from: value, text: value })
  const isGivenUp = useRef(false)
  const isOpen = useRef(true)
  /** What is on its way to the disk. */
  const sent = useRef<string>(undefined)
  const text = typed.text.trim()
  const isChanged = text !== typed.from.trim()
  const shown = isChanged || typed.from === value ? typed.text : value

  const save = async (): Promise<boolean> => {
    if (!isChanged || isGivenUp.current) return true
    if (sent.current === text) return false
    sent.current = text
    const isSaved = await savedOrTold(() => onSave(text))
    // At once: the field may go next, and would save it again.
    if (isSaved) flushSync(() => setTyped((last) => ({ ...last, from: text })))
    sent.current = undefined
    return isSaved
  }
  const leave = useEffectEvent(save)
  // Before the page, or whatever else it stands in, hears that it goes.
  useLayoutEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
      void leave()
    }
  }, [])
  const now = useLatest({ text, onClose })
  const close = async () => {
    // Somebody may write on while it is saved.
    if (!isChanged || ((await save()) && isOpen.current && now.current.text === text)) now.current.onClose()
  }
  useHeldWindow(() => isChanged && !isGivenUp.current, save)
  useEscape(true, () => {
    isGivenUp.current = true
    onClose()
  })

  return {
    autoFocus: true,
    value: shown,
    onChange: (next: string) => setTyped({ from: isChanged ? typed.from : value, text: next }),
    // After a look at another window the writing goes on.
    onBlur: () => void (document.hasFocus() ? close() : value && save()),
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
      event.preventDefault()
      event.stopPropagation()
      void close()
    },
  }
}
