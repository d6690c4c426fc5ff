import { useState } from 'react'
import { TextArea } from '@/ui/controls/Field.tsx'

/** The text of a stored body, decoded once: what reads like markup was typed that way. */
function textOfBody(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  const blocks = [...body.children].map((block) => block.textContent)
  return blocks.length > 0 ? blocks.join('\n') : body.textContent
}

const bodyOfText = (text: string): string =>
  text.trim() === '' ? '' : `<p>${text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')}</p>`

type CheckInBoxProps = { readonly content: string; readonly onChange: (content: string) => void }

/** Keeps what is typed as it is typed; a new entry needs a new box. */
export function CheckInBox({ content, onChange }: CheckInBoxProps) {
  const [text, setText] = useState(() => textOfBody(content))
  return (
    <TextArea
      rows={3}
      aria-label="A few words"
      placeholder="A few words, if you want. That's it, you're done."
      value={text}
      onChange={(typed) => {
        setText(typed)
        onChange(bodyOfText(typed))
      }}
    />
  )
}
