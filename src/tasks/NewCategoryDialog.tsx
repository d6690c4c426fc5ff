import { useRef } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Field, TextInput } from '@/ui/controls/Field.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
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
  readonly onCreate: () => void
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
    <Modal
      isOpen={isOpen}
      onClose={onCancel}
      title={isFirst ? 'Create your first category' : 'New category'}
      size="md"
      initialFocus={nameField}
      footer={
        <>
          <Button onClick={onCancel}>Cancel</Button>
          <Button variant="primary" disabled={!name} onClick={onCreate}>
            Add category
          </Button>
        </>
      }
    >
      <div className={styles.form}>
        {isFirst && (
          <p className={styles.intro}>
            Group your tasks the way you think about your life. You can add more categories any time.
          </p>
        )}
        <Field label="Category name">
          <TextInput
            ref={nameField}
            placeholder="e.g. Shopping"
            autoComplete="off"
            value={form.name}
            onChange={(text) => onChange({ ...form, name: text })}
            onKeyDown={(event) => {
              if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
              event.preventDefault()
              onCreate()
            }}
          />
        </Field>
        <div className={styles.look}>
          <span className={styles.label}>Icon and colour</span>
          <div className={styles.preview}>
            <CategoryIcon value={form.icon} name={name || 'New'} hue={form.hue ?? undefined} size={40} />
            <span className={styles.previewName} data-empty={!name || undefined}>
              {name || 'Your category'}
            </span>
          </div>
          <CategoryIconPicker
            value={form.icon}
            hue={form.hue}
            onChange={(icon) => onChange({ ...form, icon })}
            onHueChange={(hue) => onChange({ ...form, hue })}
          />
        </div>
      </div>
    </Modal>
  )
}
