import type { InputHTMLAttributes } from 'react'
import { useLineInPlace, type LineOptions } from '@/ui/controls/useLineInPlace.ts'

type InlineFieldProps = Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onChange'> & LineOptions

/** A line that looks like the words in whose place it stands. */
export function InlineField({ value, onSave, onClose, ...rest }: InlineFieldProps) {
  const { onChange, ...line } = useLineInPlace({ value, onSave, onClose })
  return (
    <input
      type="text"
      autoComplete="off"
      {...rest}
      {...line}
      onChange={(event) => onChange(event.target.value)}
    />
  )
}
