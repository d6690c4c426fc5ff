/*
 * Lists the ideas as a foldable row of cards, each a button that reports its position to the
 * parent. It holds no state: the parent owns `collapsed` and decides what `onOpen` shows. When
 * folded, the cards are not rendered at all.
 */
import { ChevronDown, ChevronUp } from '@/ui/icons/icons.tsx'
import { HabitIdeaArt } from './HabitIdeaArt.tsx'
import { habitIdeas } from './habitIdeas.ts'
import styles from './HabitIdeas.module.css'

export function HabitIdeasSection({
  collapsed,
  onToggle,
  onOpen,
}: {
  readonly collapsed: boolean
  readonly onToggle: () => void
  /**
   * Gets the position in `habitIdeas`, not the id, so it fits the `start` of the reader.
   */
  readonly onOpen: (index: number) => void
}) {
  // Capitalised because JSX would take a lower-case name for an HTML element.
  const Chevron = collapsed ? ChevronDown : ChevronUp
  return (
    <section aria-label="How habits work" className={styles.section}>
      <button
        type="button"
        className={`inline hint ${styles.toggle}`}
        aria-expanded={!collapsed}
        onClick={onToggle}
      >
        How habits work <Chevron size={16} />
      </button>
      {!collapsed && (
        <ul className={styles.cards}>
          {habitIdeas.map((idea, index) => (
            <li key={idea.id}>
              <button type="button" className={styles.card} onClick={() => onOpen(index)}>
                <span className={styles.cover}>
                  <HabitIdeaArt idea={idea} />
                </span>
                <span className={`caption ${styles.label}`}>1 min read</span>
                <strong>{idea.title}</strong>
                <span className={styles.short}>{idea.short}</span>
              </button>
            </li>
          ))}
        </ul>
      )}
    </section>
  )
}
