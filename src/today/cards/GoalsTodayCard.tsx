import { useNavigate } from 'react-router-dom'
import { goalColor, goalPercent } from '@/goals/goalRules.ts'
import type { GoalStep } from '@/goals/goal.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Check, Target } from '@/ui/icons/icons.tsx'
import type { GoalToday } from '../dayCycle.ts'
import styles from './GoalsTodayCard.module.css'
import { Invitation, TextLink } from './Invitation.tsx'

type GoalsTodayCardProps = {
  readonly rows: readonly GoalToday[]
  readonly isSending: (stepId: string) => boolean
  /** Makes the step one of today's tasks. */
  readonly onDoToday: (row: GoalToday, step: GoalStep) => void
}

export function GoalsTodayCard({ rows, isSending, onDoToday }: GoalsTodayCardProps) {
  const navigate = useNavigate()
  if (rows.length === 0)
    return (
      <Invitation picture={<Target size={18} />}>
        No active goals. <TextLink to="/goals">Set one in Goals</TextLink> when you&apos;re ready.
      </Invitation>
    )
  return (
    <ul className={styles.goals}>
      {rows.map((row) => {
        const { goal, step, quiet, quietDays, inToday } = row
        return (
          <li key={goal.id} data-hue={goalColor(goal)}>
            <button
              type="button"
              className={`row ${styles.head}`}
              onClick={() => void navigate(`/goals/${goal.id}`)}
            >
              <span className={`centred ${styles.emblem}`}>
                <EmojiIcon e={goal.emoji || '🎯'} size={16} />
              </span>
              <span className={`truncate name grow ${styles.title}`}>{goal.title}</span>
              <span className={`hint ${styles.percent}`}>{goalPercent(goal)}%</span>
            </button>
            <ProgressBar value={goal.progress} label={`Progress of ${goal.title}`} className={styles.bar} />
            <div className={`row ${styles.next}`}>
              {step ? (
                <>
                  <p>
                    <span>Next:</span> {step.title}
                  </p>
                  {inToday ? (
                    <span className={`row ${styles.inToday}`}>
                      <Check size={14} strokeWidth={2.5} /> In today
                    </span>
                  ) : (
                    <Button size="sm" disabled={isSending(step.id)} onClick={() => onDoToday(row, step)}>
                      Do it today
                    </Button>
                  )}
                </>
              ) : (
                <p>
                  No next step yet. <TextLink to={`/goals/${goal.id}`}>Add one</TextLink>
                </p>
              )}
            </div>
            {quiet && <p className="caption">Quiet for {quietDays} days. One small step restarts it.</p>}
          </li>
        )
      })}
    </ul>
  )
}
