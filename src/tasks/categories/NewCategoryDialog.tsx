import { useRef } from 'react'
import { Field } from '@/ui/controls/Field.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import { categoryHue } from './categories.ts'
import { CategoryIcon } from './CategoryIcon.tsx'
import { CategoryIconPicker } from './CategoryIconPicker.tsx'
import styles from './NewCategoryDialog.module.css'

export type CategoryForm = {
  readonly name: string
  readonly icon: string
  readonly hue: number | null
}

export type NewCategoryDialogProps = {
  readonly isOpen: boolean
  readonly isFirst: boolean
  readonly form: CategoryForm
  readonly onChange: (form: CategoryForm) => void
  readonly onCancel: () => void
  /** Answers false for a name that cannot be taken; the user has been told. */
  readonly onCreate: () => boolean
}

export function NewCategoryDialog({
  isOpen,
  isFirst,
  form,
  onChange,
  onCancel,
  onCreate,
}: NewCategoryDialogProps) {
  const nameField = useRef<HTMLInputElement>(null)
  const name = form.name.trim()

  return (
    <SavingDialog
      isOpen={isOpen}
      onClose={onCancel}
      // The page keeps what was typed.
      holds={null}
      title={isFirst ? 'Create your first category' : 'New category'}
      size="md"
      initialFocus={nameField}
      enterSaves
      saveLabel="Add category"
      canSave={name !== ''}
      onSave={onCreate}
    >
      <div className={`column ${styles.form}`}>
        {isFirst && (
          <p className={styles.intro}>
            Group your tasks the way you think about your life. You can add more categories any time.
          </p>
        )}
        <Field label="Category name">
          <TextInput
            ref={nameField}
            placeholder="e.g. Shopping"
            value={form.name}
            onChange={(text) => onChange({ ...form, name: text })}
          />
        </Field>
        <div className={`column ${styles.look}`}>
          <span className={styles.label}>Icon and colour</span>
          <div className={`row ${styles.preview}`}>
            <CategoryIcon value={form.icon} name={name || 'New'} hue={form.hue ?? undefined} size={40} />
            <span className={`truncate ${styles.previewName}`} data-empty={!name || undefined}>
              {name || 'Your category'}
            </span>
          </div>
          <CategoryIconPicker
            value={form.icon}
            hue={form.hue}
            hueOfName={categoryHue(null, name || 'New')}
            onChange={(icon) => onChange({ ...form, icon })}
            onHueChange={(hue) => onChange({ ...form, hue })}
          />
        </div>
      </div>
    </SavingDialog>
  )
}
