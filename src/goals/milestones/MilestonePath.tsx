/*
 * Draws the milestones of a goal as a row of buttons that scrolls sideways, with a button for
 * adding one at its end. Two marks are kept apart: `aria-pressed` is the milestone that is
 * selected, `aria-current` the one the goal has got to. The scroll hook owns the row's ref and
 * reports whether more lies to either side, which decides if the arrows are drawn. An effect looks
 * up those same attributes in the rendered row to find the button to centre, so they steer the
 * scrolling as well as describing the state.
 */
import { useLayoutEffect, useRef } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Check, ChevronLeft, ChevronRight, Plus } from '@/ui/icons/icons.tsx'
import type { GoalPhase, GoalStep } from '../goal.ts'
import { shortDayLabel } from '../goalDays.ts'
import styles from './MilestonePath.module.css'
import { useScrollRow } from './useScrollRow.ts'

type MilestonePathProps = {
  /** In their order. */
  readonly milestones: readonly GoalPhase[]
  /** Of the whole goal. */
  readonly steps: readonly GoalStep[]
  /**
   * A position in `milestones`. A milestone that is already reached gets no "You are here", even
   * at this index.
   */
  readonly currentIndex: number
  /**
   * With null no button is pressed and the row is not scrolled.
   */
  readonly selectedId: string | null
  readonly onSelect: (id: string) => void
  readonly onAdd: () => void
}

const isReached = (milestone: GoalPhase) => milestone.status === 'completed'

/**
 * With 2 of 5 steps done the text starts with "2/" and the label for 5 steps, followed by the
 * deadline if there is one. A reached milestone leaves its deadline out, and says "Done" if it has
 * no steps.
 */
export function milestoneFacts(milestone: GoalPhase, steps: readonly GoalStep[]): string {
  const own = steps.filter((step) => step.phase_id === milestone.id)
  const done = own.filter((step) => step.done).length
  const due = isReached(milestone) ? null : shortDayLabel(milestone.deadline)
  const count =
    own.length > 0
      ? `${done}/${countLabel(own.length, 'step')}`
      : isReached(milestone)
        ? 'Done'
        : 'No steps yet'
  return due ? `${count} · ${due}` : count
}

/** The road of a goal, from its first milestone to its last. */
export function MilestonePath({
  milestones,
  steps,
  currentIndex,
  selectedId,
  onSelect,
  onAdd,
}: MilestonePathProps) {
  // The count makes the hook measure again when a milestone is added or removed.
  const { row, canScroll, scrollBy, centre } = useScrollRow(milestones.length)
  // The id that was last scrolled to, null until the first one. A ref, because changing it must
  // not cause a render.
  const seen = useRef<string | null>(null)

  // A layout effect runs before the browser paints, so the row first appears at its proper place
  // instead of jumping there.
  useLayoutEffect(() => {
    // `centre` changes when the reduced motion setting does, which runs the effect again. Without
    // this check the row would then scroll back to the selection from wherever the user had moved
    // it.
    if (seen.current === selectedId || !selectedId) return
    const isFirst = seen.current === null
    seen.current = selectedId
    // The first time, the current milestone wins over the selected one, and the selected one is
    // used if none is current. Later changes follow the selection and glide there.
    const here = isFirst ? row.current?.querySelector('[aria-current="step"]') : null
    centre(here ?? row.current?.querySelector('[aria-pressed="true"]'), isFirst ? 'instant' : 'smooth')
  }, [selectedId, row, centre])

  return (
    <nav aria-label="Milestones" className={styles.path}>
      <ol ref={row} className={styles.row}>
        {milestones.map((milestone, index) => {
          const done = isReached(milestone)
          const isCurrent = index === currentIndex && !done
          return (
            <li key={milestone.id} data-done={done || undefined}>
              <button
                type="button"
                className={styles.stone}
                aria-pressed={milestone.id === selectedId}
                aria-current={isCurrent ? 'step' : undefined}
                onClick={() => onSelect(milestone.id)}
              >
                <span className={`centred hint ${styles.dot}`}>
                  {done ? <Check size={15} strokeWidth={2.75} /> : index + 1}
                </span>
                <span className={`name clamp ${styles.title}`} title={milestone.title}>
                  {milestone.title}
                </span>
                <span className={`caption ${styles.facts}`}>{milestoneFacts(milestone, steps)}</span>
                {isCurrent && <span className={styles.here}>You are here</span>}
              </button>
            </li>
          )
        })}
        <li>
          <button type="button" className={`hint ${styles.add}`} onClick={onAdd}>
            <span className={`centred hint ${styles.dot}`}>
              <Plus size={15} />
            </span>
            Add milestone
          </button>
        </li>
      </ol>
      {canScroll.left && (
        <IconButton
          label="Scroll milestones left"
          icon={ChevronLeft}
          variant="secondary"
          size="sm"
          className={styles.left}
          onClick={() => scrollBy(-1)}
        />
      )}
      {canScroll.right && (
        <IconButton
          label="Scroll milestones right"
          icon={ChevronRight}
          variant="secondary"
          size="sm"
          className={styles.right}
          onClick={() => scrollBy(1)}
        />
      )}
    </nav>
  )
}
