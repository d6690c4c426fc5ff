import { TextInput, type TextInputProps } from '@/ui/controls/TextInput.tsx'

/** A text field of the builder; plain Enter leads to the next step where that makes sense. */
export const BuilderText = ({
  onEnter,
  ...props
}: Omit<TextInputProps, 'onKeyDown'> & { readonly onEnter?: () => void }) => (
  <TextInput
    {...props}
    onKeyDown={(event) => {
      if (event.key !== 'Enter' || event.ctrlKey || event.metaKey || event.nativeEvent.isComposing) return
      event.preventDefault()
      onEnter?.()
    }}
  />
)
