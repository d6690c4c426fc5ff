import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useEscape } from '@/ui/dialogs/useEscape.ts'

type LabelNameFieldProps = {
  readonly initialName: string
  readonly onSave: (name: string) => unknown
  readonly onClose: () => void
}

/** Saves when it goes, with Enter or whatever else somebody does; only Escape gives the name up. */
export function LabelNameField({ initialName, onSave, onClose }: LabelNameFieldProps) {
  const [name, setName] = useState(initialName)
  const isGivenUp = useRef(false)
  const leave = useEffectEvent(() => {
    const text = name.trim()
    if (!isGivenUp.current && text && text !== initialName) void onSave(text)
  })
  useEffect(() => () => leave(), [])
  useEscape(true, () => {
    isGivenUp.current = true
    onClose()
  })
  return (
    <TextInput
      autoFocus
      size="sm"
      maxLength={30}
      placeholder="Label name"
      aria-label="Label name"
      value={name}
      onChange={setName}
      onBlur={onClose}
      onKeyDown={(event) => {
        if (event.key === 'Enter' && !event.nativeEvent.isComposing) onClose()
      }}
    />
  )
}
