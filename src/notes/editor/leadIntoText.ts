import type { Editor } from '@tiptap/core'
import type { KeyboardEvent } from 'react'

/** Enter and Tab lead from a title into the text below it, to where the caret waits. */
export function leadIntoText(event: KeyboardEvent<HTMLInputElement>): void {
  const { key, shiftKey, currentTarget, nativeEvent } = event
  if ((key !== 'Enter' && (key !== 'Tab' || shiftKey)) || nativeEvent.isComposing) return
  const text = currentTarget
    .closest('article')
    ?.querySelector<HTMLElement & { readonly editor?: Editor }>('.ProseMirror, textarea')
  if (!text) return
  event.preventDefault()
  ;(text.editor?.view ?? text).focus()
}
