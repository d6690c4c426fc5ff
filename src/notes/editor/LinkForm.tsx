import type { Editor } from '@tiptap/core'
import { useEffect, useRef, useState, type FormEvent } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useEscape } from '@/ui/dialogs/useEscape.ts'
import { isSafeAddress, wholeAddress } from './addresses.ts'
import styles from './EditorToolbar.module.css'

/** A press on "Apply" takes the focus first. */
const blurGraceMs = 150

type LinkFormProps = {
  readonly editor: Editor
  readonly initialAddress: string
  readonly onClose: () => void
}

export function LinkForm({ editor, initialAddress, onClose }: LinkFormProps) {
  const [typed, setTyped] = useState(initialAddress)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(closing.current), [])
  useEscape(true, () => {
    onClose()
    editor.commands.focus()
  })

  const address = wholeAddress(typed.trim())
  const isRefused = typed.trim() !== '' && !isSafeAddress(address)
  const apply = (event: FormEvent) => {
    event.preventDefault()
    if (isRefused) return
    const range = editor.chain().focus().extendMarkRange('link')
    if (typed.trim() === '') range.unsetLink().run()
    else if (editor.state.selection.empty && !editor.isActive('link'))
      // Without a selection there are no words that could carry the link.
      range
        .insertContent({
          type: 'text',
          text: typed.trim(),
          marks: [{ type: 'link', attrs: { href: address } }],
        })
        .run()
    else range.setLink({ href: address }).run()
    onClose()
  }

  return (
    <form
      className={`row ${styles.link}`}
      onSubmit={apply}
      onFocus={() => clearTimeout(closing.current)}
      onBlur={() => {
        // The address may stand in another window.
        if (document.hasFocus()) closing.current = setTimeout(onClose, blurGraceMs)
      }}
    >
      <TextInput
        autoFocus
        size="sm"
        aria-label="Link address"
        aria-invalid={isRefused || undefined}
        placeholder="Paste a link, or type [[ in the text for a note"
        value={typed}
        onChange={setTyped}
      />
      <Button type="submit" size="sm" disabled={isRefused}>
        Apply
      </Button>
    </form>
  )
}
