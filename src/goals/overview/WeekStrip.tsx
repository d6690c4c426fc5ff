import { countLabel } from '@/dates/dates.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { RoundCheck } from '@/ui/controls/RoundCheck.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import type { DoneStep, OpenGoalStep } from '../goal.ts'
import { goalColor } from '../goalRules.ts'
import { markDone, type GoalCardActions } from './GoalCard.tsx'
import styles from './WeekStrip.module.css'

type WeekStripProps = Pick<GoalCardActions, 'onOpen' | 'onCompleteStep'> & {
  /** Null while it is being read. */
  readonly doneThisWeek: readonly DoneStep[] | null
  readonly steps: readonly OpenGoalStep[]
}

function weekLine(done: readonly DoneStep[]): string {
  if (done.length === 0) return 'A fresh week. One step starts it.'
  const goals = new Set(done.map((step) => step.goal_id)).size
  return `${countLabel(done.length, 'step')} done across ${countLabel(goals, 'goal')}`
}

export const WeekStrip = ({ doneThisWeek, steps, onOpen, onCompleteStep }: WeekStripProps) => (
  <Card as="section" aria-label="This week" className={styles.strip}>
    <div className={styles.week}>
      <p className={styles.label}>This week</p>
      <p className={styles.line}>{doneThisWeek && weekLine(doneThisWeek)}</p>
    </div>
    {steps.length > 0 && (
      <div className={styles.next}>
        <p className={styles.label}>Next small steps</p>
        <div className={styles.chips}>
          {steps.map((step) => (
            <div key={step.id} className={styles.chip} data-hue={goalColor({ color: step.goal_color })}>
              <RoundCheck
                label={markDone(step.title)}
                title="Mark done"
                onToggle={() => onCompleteStep(step)}
              />
              <button
                type="button"
                title={`${step.title} · ${step.goal_title}`}
                onClick={() => onOpen(step.goal_id)}
              >
                <span className={styles.title}>{step.title}</span>
                <span className={styles.goal}>
                  <EmojiIcon e={step.goal_emoji || '🎯'} size={13} />
                  <span>{step.goal_title}</span>
                </span>
              </button>
            </div>
          ))}
        </div>
      </div>
    )}
  </Card>
)
