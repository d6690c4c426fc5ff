/*
 * Wraps the in-place line editor in a small text input and holds back an empty name from onSave.
 */
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useLineInPlace, type LineOptions } from '@/ui/controls/useLineInPlace.ts'

export const LabelNameField = ({ onSave, ...line }: LineOptions) => (
  <TextInput
    {...useLineInPlace({ ...line, onSave: (name) => name && onSave(name) })}
    size="sm"
    maxLength={30}
    placeholder="Label name"
    aria-label="Label name"
  />
)
