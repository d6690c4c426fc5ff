import { useState } from 'react'
import { createTextExit, tabHint } from '@/notes/editor/textExit.ts'
import { TextArea } from '@/ui/controls/TextInput.tsx'
import type { DiaryState } from '../store/diaryStore.ts'

/** The text of a stored body, decoded once: what reads like markup was typed that way. */
function textOfBody(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  const blocks = [...body.children].map((block) => block.textContent)
  return blocks.length > 0 ? blocks.join('\n') : body.textContent
}

export const bodyOfText = (text: string): string =>
  text.trim() === '' ? '' : `<p>${text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')}</p>`

const caretAtEnd = (box: HTMLTextAreaElement | null) =>
  box?.setSelectionRange(box.value.length, box.value.length)

type CheckInBoxProps = {
  /** Another object takes the place of what stands in the box. */
  readonly text: DiaryState['text']
  readonly takesCaret: boolean
  readonly onChange: (content: string) => void
}

/** Keeps what is typed as it is typed. */
export function CheckInBox({ text, takesCaret, onChange }: CheckInBoxProps) {
  const [begun, setBegun] = useState(text)
  const [typed, setTyped] = useState(() => textOfBody(text.read()))
  const [leaves] = useState(createTextExit)
  if (begun !== text) {
    setBegun(text)
    setTyped(textOfBody(text.read()))
  }
  return (
    <TextArea
      ref={caretAtEnd}
      rows={3}
      autoFocus={takesCaret}
      aria-label="A few words"
      placeholder="A few words, if you want. That's it, you're done."
      value={typed}
      aria-description={tabHint}
      onKeyDown={(event) => {
        const { value, selectionStart } = event.currentTarget
        const isLeft = leaves(event.nativeEvent, event.currentTarget, `${selectionStart} ${value}`)
        if (isLeft || event.key !== 'Tab') return
        event.preventDefault()
        // Selected words stay.
        event.currentTarget.setSelectionRange(selectionStart, selectionStart)
        if (!event.shiftKey) document.execCommand('insertText', false, '\t')
        else if (value[selectionStart - 1] === '\t') document.execCommand('delete')
      }}
      onChange={(next) => {
        setTyped(next)
        onChange(bodyOfText(next))
      }}
    />
  )
}
