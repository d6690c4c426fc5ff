import { memo, useMemo, type CSSProperties } from 'react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { MoreHorizontal, Plus } from '@/ui/icons/icons.tsx'
import type { Anchor } from '@/ui/menus/ActionMenu.tsx'
import type { Task, TaskCompletion } from '../task.ts'
import { categoryHue, type TaskCategory } from './categories.ts'
import { CategoryIcon } from './CategoryIcon.tsx'
import styles from './CategoryTile.module.css'
import { categoryStats } from '../taskRules.ts'

export type CategoryTileProps = {
  readonly category: TaskCategory
  readonly tasks: readonly Task[]
  readonly completions: readonly TaskCompletion[]
  readonly now: Date
  readonly onOpen: (category: TaskCategory) => void
  readonly onAddTask: (categoryName: string) => void
  readonly onMore: (category: TaskCategory, anchor: Anchor) => void
}

export const CategoryTile = memo(function CategoryTile({
  category,
  tasks,
  completions,
  now,
  onOpen,
  onAddTask,
  onMore,
}: CategoryTileProps) {
  const { name } = category
  const stats = useMemo(
    () => categoryStats({ tasks, completions, categoryName: name, now }),
    [tasks, completions, name, now],
  )
  return (
    <article
      className={styles.tile}
      style={{ '--category-hue': categoryHue(category) } as CSSProperties}
      onContextMenu={(event) => {
        event.preventDefault()
        onMore(category, { x: event.clientX, y: event.clientY })
      }}
    >
      {/* Covers the tile, under its two small buttons: a button cannot hold others. */}
      <button
        type="button"
        className={styles.open}
        aria-label={`${name}: ${stats.open} open. Open board.`}
        onClick={() => onOpen(category)}
      />
      <div className={styles.top}>
        <CategoryIcon category={category} size={42} />
        <div className={styles.buttons}>
          <IconButton
            size="sm"
            icon={Plus}
            label={`Add a task to ${name}`}
            title="Add task"
            tooltip={false}
            onClick={() => onAddTask(name)}
          />
          <IconButton
            size="sm"
            icon={MoreHorizontal}
            label={`More options for ${name}`}
            title="More"
            tooltip={false}
            aria-haspopup="menu"
            onClick={(event) => onMore(category, { rect: event.currentTarget.getBoundingClientRect() })}
          />
        </div>
      </div>
      <h3 className={`truncate ${styles.name}`} title={name}>
        {name}
      </h3>
      <p className={`caption wrap ${styles.facts}`}>
        {stats.open === 0 ? (
          'All clear'
        ) : (
          <span>
            <strong>{stats.open}</strong> open
          </span>
        )}
        {stats.inProgress > 0 && <span>{stats.inProgress} in progress</span>}
        {stats.needDate > 0 && (
          <span className={styles.late}>
            {stats.needDate === 1 ? '1 needs a date' : `${stats.needDate} need a date`}
          </span>
        )}
      </p>
      <div className={`column caption ${styles.foot}`}>
        <span className={styles.track} aria-hidden="true">
          <span style={{ width: `${Math.round(stats.ratio * 100)}%` }} />
        </span>
        {stats.doneThisWeek} done this week
      </div>
    </article>
  )
})
