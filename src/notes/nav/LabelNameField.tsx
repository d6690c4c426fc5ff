import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useLine, type LineOptions } from '@/ui/controls/useLine.ts'

export const LabelNameField = ({ onSave, ...line }: LineOptions) => (
  <TextInput
    {...useLine({ ...line, onSave: (name) => name && onSave(name) })}
    size="sm"
    maxLength={30}
    placeholder="Label name"
    aria-label="Label name"
  />
)
