import type { Editor } from '@tiptap/core'
import type { KeyboardEvent, MouseEvent } from 'react'
import { tryFocus } from '@/ui/dialogs/focusable.ts'
import { isTextField } from '@/ui/page/typingTarget.ts'

/** Where its caret waits. */
function focusText(article: Element | null): boolean {
  const text = article?.querySelector<HTMLElement & { readonly editor?: Editor }>('.ProseMirror, textarea')
  if (text) (text.editor?.view ?? text).focus()
  return Boolean(text)
}

/** For what stands beside a text and is pressed in the middle of a sentence: the caret stays where it is. */
export function keepCaret(event: MouseEvent<HTMLElement>): void {
  const isWriting = document.activeElement?.matches('.ProseMirror, textarea')
  if (isWriting && (event.target as Element).closest('button')) event.preventDefault()
}

/** Enter and Tab lead from a title into the text below it. */
export function leadIntoText(event: KeyboardEvent<HTMLInputElement>): void {
  const { key, shiftKey, currentTarget, nativeEvent } = event
  if ((key !== 'Enter' && (key !== 'Tab' || shiftKey)) || nativeEvent.isComposing) return
  if (focusText(currentTarget.closest('article'))) event.preventDefault()
}

/** From which the keyboard went into the open text. */
let row: HTMLElement | null = null

/** For a press on a row of a list. Answers whether a key did it: then the text that opens takes the caret. */
export function leadsFromRow({ detail, currentTarget }: MouseEvent<HTMLElement>): boolean {
  row = detail === 0 ? currentTarget : null
  if (row?.hasAttribute('aria-current')) focusText(document.querySelector('article'))
  return row !== null
}

/** Escape leads back from the text, as long as it is that of the row. A window over it hands its keys on to here, too. */
export function leadBackToRow({ key, target, currentTarget, nativeEvent }: KeyboardEvent): void {
  if (key !== 'Escape' || nativeEvent.isComposing || !isTextField(target)) return
  if (!currentTarget.contains(target as Node)) return
  if (row?.hasAttribute('aria-current')) tryFocus(row)
}
