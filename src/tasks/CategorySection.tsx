import type { Anchor } from '@/ui/ActionMenu.tsx'
import { Button } from '@/ui/Button.tsx'
import type { TaskCategory } from './categories.ts'
import type { Task, TaskCompletion } from './task.ts'

export type CategorySectionProps = {
  readonly categories: readonly TaskCategory[]
  readonly tasks: readonly Task[]
  readonly completions: readonly TaskCompletion[]
  readonly now: Date
  readonly onOpen: (category: TaskCategory) => void
  readonly onAddTask: (categoryName: string) => void
  readonly onMore: (category: TaskCategory, anchor: Anchor) => void
  readonly onNewCategory: () => void
}

export function CategorySection({ categories, onOpen }: CategorySectionProps) {
  return (
    <section>
      {categories.map((category) => (
        <Button key={category.name} onClick={() => onOpen(category)}>
          {category.name}
        </Button>
      ))}
    </section>
  )
}
