import { useRef, useState } from 'react'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useEscape } from '@/ui/dialogs/useEscape.ts'

type LabelNameFieldProps = {
  readonly initialName: string
  readonly onSave: (name: string) => unknown
  readonly onClose: () => void
}

/** Saves with Enter and on leaving, unless nothing is written. */
export function LabelNameField({ initialName, onSave, onClose }: LabelNameFieldProps) {
  const [name, setName] = useState(initialName)
  const isDone = useRef(false)
  const end = (save: boolean) => {
    if (isDone.current) return
    isDone.current = true
    const text = name.trim()
    if (save && text && text !== initialName) void onSave(text)
    onClose()
  }
  useEscape(true, () => end(false))
  return (
    <TextInput
      autoFocus
      size="sm"
      maxLength={30}
      placeholder="Label name"
      aria-label="Label name"
      value={name}
      onChange={setName}
      onBlur={() => end(true)}
      onKeyDown={(event) => {
        if (event.key === 'Enter' && !event.nativeEvent.isComposing) end(true)
      }}
    />
  )
}
