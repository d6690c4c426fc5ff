import { useState } from 'react'
import { TextInput, type TextInputProps } from './TextInput.tsx'

export type NumberInputProps = Omit<
  TextInputProps,
  'value' | 'onChange' | 'type' | 'min' | 'max' | 'step' | 'onBlur'
> & {
  readonly value: number
  readonly onChange: (value: number) => void
  readonly min?: number
  readonly max?: number
  readonly step?: number
}

/**
 * Reports whole numbers within its bounds while typing, but leaves the typed text alone until the field is left:
 * on the way to 25 in "5 to 180" stands a 2.
 */
export function NumberInput({ value, onChange, min = 1, max = 999, step = 1, ...rest }: NumberInputProps) {
  const [draft, setDraft] = useState<string | null>(null)
  return (
    <TextInput
      {...rest}
      type="number"
      inputMode="numeric"
      min={min}
      max={max}
      step={step}
      value={draft ?? String(value)}
      onChange={(text) => {
        setDraft(text)
        const typed = Number.parseInt(text, 10)
        if (!Number.isNaN(typed)) onChange(Math.min(max, Math.max(min, typed)))
      }}
      onBlur={() => setDraft(null)}
    />
  )
}
