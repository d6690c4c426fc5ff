import { TextInput, type TextInputProps } from '@/ui/controls/TextInput.tsx'
import { pinDigits } from './pin.ts'

/** Named by its placeholder. */
export function PinField({
  onChange,
  placeholder,
  ...rest
}: Omit<TextInputProps, 'type'> & { readonly placeholder: string }) {
  return (
    <TextInput
      aria-label={placeholder}
      {...rest}
      placeholder={placeholder}
      type="password"
      inputMode="numeric"
      onChange={(typed) => onChange(pinDigits(typed))}
    />
  )
}
