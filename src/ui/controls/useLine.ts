import { useEffectEvent, useLayoutEffect, useRef, useState, type KeyboardEvent } from 'react'
import { useEscape } from '../dialogs/useEscape.ts'

export type LineOptions = {
  readonly value: string
  /** Called with what somebody has written in its place, without blanks around it. */
  readonly onSave: (text: string) => unknown
  readonly onClose: () => void
}

/**
 * A field that stands for a moment in the place of the words it changes. What was changed is saved when the field goes,
 * whatever takes it away; only Escape gives it up. What was not changed still follows what others write.
 */
export function useLine({ value, onSave, onClose }: LineOptions) {
  /** `from` is what somebody began with, or has saved since. */
  const [typed, setTyped] = useState({ from: value, text: value })
  const isGivenUp = useRef(false)
  const text = typed.text.trim()
  const isChanged = text !== typed.from.trim()
  const shown = isChanged || typed.from === value ? typed.text : value

  const save = () => {
    if (!isChanged || isGivenUp.current) return
    onSave(text)
    setTyped({ ...typed, from: text })
  }
  const leave = useEffectEvent(save)
  // Before the page, or whatever else it stands in, hears that it goes.
  useLayoutEffect(() => () => leave(), [])
  useEscape(true, () => {
    isGivenUp.current = true
    onClose()
  })

  return {
    autoFocus: true,
    value: shown,
    onChange: (next: string) => setTyped({ from: isChanged ? typed.from : value, text: next }),
    // After a look at another window the writing goes on.
    onBlur: () => (document.hasFocus() ? onClose() : save()),
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
      event.preventDefault()
      event.stopPropagation()
      onClose()
    },
  }
}
