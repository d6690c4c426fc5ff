import { useRef } from 'react'
import { lineField } from '@/store/lineField.ts'
import { ActionMenu, type MenuItem } from '@/ui/menus/ActionMenu.tsx'
import { CalendarDays, ChevronDown, Inbox, Plus } from '@/ui/icons/icons.tsx'
import type { TaskCategory } from '../categories/categories.ts'
import { CategoryIcon } from '../categories/CategoryIcon.tsx'
import styles from './QuickCapture.module.css'
import { describeCapture, parseTaskCapture } from './taskCapture.ts'

export type QuickCapture = {
  readonly title: string
  readonly due: Date | null
  /** Minutes; 0 for none. */
  readonly estimate: number
  readonly toFocus: boolean
}

export type QuickCaptureBarProps = {
  readonly categories: readonly TaskCategory[]
  /** The name of the category that the bar adds to. */
  readonly category: string
  readonly onCategoryChange: (name: string) => void
  /** True when the task was added; false at once when something has to be chosen first. */
  readonly onSubmit: (capture: QuickCapture) => Promise<boolean> | false
  /** Missing once there are as many categories as the user may create. */
  readonly onNewCategory?: (() => void) | undefined
}

const useLine = lineField()

export function QuickCaptureBar({
  categories,
  category,
  onCategoryChange,
  onSubmit,
  onNewCategory,
}: QuickCaptureBarProps) {
  const { text, setText, onKeyDown } = useLine((line, toFocus) => {
    const { title, due, estimate } = parseTaskCapture(line)
    return onSubmit({ title, due, estimate, toFocus })
  })
  const field = useRef<HTMLInputElement>(null)
  const hint = describeCapture(text)

  return (
    <div
      className={`row ${styles.bar}`}
      onMouseDown={(event) => {
        // The whole bar reads as one field, so its padding takes the caret too.
        if (event.target !== event.currentTarget) return
        event.preventDefault()
        field.current?.focus()
      }}
    >
      <Inbox size={18} className={styles.icon} />
      <input
        ref={field}
        type="text"
        className={styles.input}
        placeholder="Quick add a task… try “call mum tomorrow 6pm” and press Enter"
        aria-label="Quick add a task"
        autoComplete="off"
        maxLength={200}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={onKeyDown}
      />
      {hint && (
        <span className={`inline ${styles.hint}`} title="Due date found in your text" aria-live="polite">
          <CalendarDays size={14} />
          <span>{hint}</span>
        </span>
      )}
      <CategoryButton
        categories={categories}
        category={category}
        onCategoryChange={(name) => {
          onCategoryChange(name)
          // The choice is made in the middle of a thought: the next Enter belongs to the text again.
          field.current?.focus()
        }}
        onNewCategory={onNewCategory}
      />
      <span className={`caption ${styles.keys}`}>Enter add · Shift+Enter add to today</span>
    </div>
  )
}

function CategoryButton({
  categories,
  category,
  onCategoryChange,
  onNewCategory,
}: Omit<QuickCaptureBarProps, 'onSubmit'>) {
  const chosen = categories.find((entry) => entry.name === category)
  const items: readonly MenuItem[] = [
    ...categories.map((entry) => ({
      label: entry.name,
      icon: <CategoryIcon category={entry} size={20} />,
      checked: entry.name === category,
      onSelect: () => onCategoryChange(entry.name),
    })),
    'divider',
    { label: 'New category…', icon: Plus, hidden: !onNewCategory, onSelect: onNewCategory },
  ]
  return (
    <span className={styles.category} title="Category for the new task">
      <ActionMenu
        items={items}
        label={`Category for the new task: ${chosen?.name ?? 'Choose category'}`}
        caption="Add to category"
        align="left"
        triggerClassName={styles.categoryButton}
        triggerIcon={
          <>
            {chosen && <CategoryIcon category={chosen} size={20} />}
            <span className={`truncate ${styles.categoryName}`}>{chosen?.name ?? 'Choose category'}</span>
            <ChevronDown size={14} />
          </>
        }
      />
    </span>
  )
}
