/*
 * Renders a foldable list of habits whose rows have a button to open the habit, a note and one
 * action. The parent owns the fold state and supplies the wording and the handlers, so the same
 * section can serve different groups of habits.
 */
import { useId, type ReactNode } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { ChevronDown, ChevronRight } from '@/ui/icons/icons.tsx'
import type { HabitWithStats } from '../habit.ts'
import { HabitGlyph } from '../HabitGlyph.tsx'
import styles from './HabitsPage.module.css'

type ListProps = {
  readonly title: string
  readonly habits: readonly HabitWithStats[]
  readonly open: boolean
  readonly onToggle: () => void
  /**
   * Called for each row while the list is open.
   */
  readonly noteOf: (habit: HabitWithStats) => ReactNode
  readonly action: string
  /**
   * Gives the button a name per habit for screen readers, as the visible `action` is the same in
   * all rows. Without it that visible text is the name.
   */
  readonly actionName?: (habit: HabitWithStats) => string
  readonly onAct: (habit: HabitWithStats) => void
  readonly onOpen: (habit: HabitWithStats) => void
}

/** Habits that ask for nothing today, folded away. */
export function HabitListSection({ title, habits, open, onToggle, noteOf, action, ...acts }: ListProps) {
  // Links the section to its toggle, so the title and the count name the region.
  const id = useId()
  // Has to stay below `useId`, because hooks must run on every render, also when the list is
  // empty.
  if (habits.length === 0) return null
  const Chevron = open ? ChevronDown : ChevronRight
  return (
    <section aria-labelledby={id}>
      <button
        type="button"
        id={id}
        className={`inline hint ${styles.listToggle}`}
        aria-expanded={open}
        onClick={onToggle}
      >
        <Chevron size={16} /> {title} <span className={styles.count}>{habits.length}</span>
      </button>
      {open && (
        <ul className={styles.quietList}>
          {habits.map((habit) => (
            <li key={habit.id} className="row" data-hue={habit.color || 'teal'}>
              <button
                type="button"
                className={`row grow ${styles.quietName}`}
                onClick={() => acts.onOpen(habit)}
              >
                <HabitGlyph emoji={habit.emoji} />
                <span>{habit.title}</span>
              </button>
              <span className="hint">{noteOf(habit)}</span>
              <Button
                size="sm"
                variant="quiet"
                aria-label={acts.actionName?.(habit)}
                onClick={() => acts.onAct(habit)}
              >
                {action}
              </Button>
            </li>
          ))}
        </ul>
      )}
    </section>
  )
}
