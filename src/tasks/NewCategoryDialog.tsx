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

export function NewCategoryDialog(_props: NewCategoryDialogProps) {
  return null
}
