import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Plus } from '@/ui/icons/icons.tsx'
import { maxTaskCategories, type TaskCategory } from './categories.ts'
import styles from './CategorySection.module.css'
import { CategoryTile, type CategoryTileProps } from './CategoryTile.tsx'

export type CategorySectionProps = Omit<CategoryTileProps, 'category'> & {
  readonly categories: readonly TaskCategory[]
  readonly onNewCategory: () => void
}

export function CategorySection({ categories, onNewCategory, ...tile }: CategorySectionProps) {
  const isFull = categories.length >= maxTaskCategories
  return (
    <section aria-labelledby="task-categories-title" className={`column ${styles.section}`}>
      <header className={`row ${styles.header}`}>
        <h2 id="task-categories-title">Categories</h2>
        <span className={`caption ${styles.count}`}>{categories.length}</span>
        {categories.length > 0 && <p className={`hint ${styles.hint}`}>Open a category to see its board</p>}
      </header>
      {categories.length === 0 ? (
        <Card>
          <EmptyState
            icon={Plus}
            title="Make this space yours"
            text="Categories are your own lists: a class, a project, home, a side hustle. Create your first one, then add tasks to it."
            action={
              <Button variant="primary" onClick={onNewCategory}>
                Create a category
              </Button>
            }
          />
        </Card>
      ) : (
        <div className={styles.grid}>
          {categories.map((category) => (
            <CategoryTile key={category.name} category={category} {...tile} />
          ))}
          <button
            type="button"
            className={`column hint ${styles.newTile}`}
            aria-disabled={isFull || undefined}
            onClick={isFull ? undefined : onNewCategory}
          >
            <Plus size={18} />
            New category
          </button>
        </div>
      )}
      {isFull && (
        <p className="hint">
          {categories.length === maxTaskCategories
            ? 'You have 15 categories, the most Pellmora keeps. Merge or delete one to add another.'
            : `You have ${categories.length} categories. You can add one again when there are fewer than ${maxTaskCategories}.`}
        </p>
      )}
    </section>
  )
}
