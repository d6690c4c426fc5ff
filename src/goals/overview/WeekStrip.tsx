import { useMemo } from 'react'
import { countLabel, startOfMondayWeek } from '@/dates/dates.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { RoundCheck } from '@/ui/controls/RoundCheck.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import type { GoalListRow, GoalStep } from '../goal.ts'
import { stepsDoneSince } from '../goalLists.ts'
import { goalColor } from '../goalRules.ts'
import { useNow } from '@/ui/page/useNow.ts'
import { markDone, type GoalCardActions } from './GoalCard.tsx'
import styles from './WeekStrip.module.css'

type WeekStripProps = Pick<GoalCardActions, 'onOpen' | 'onCompleteStep'> & {
  readonly steps: readonly GoalStep[]
  readonly next: readonly { readonly goal: GoalListRow; readonly step: GoalStep }[]
}

function weekLine(done: readonly GoalStep[]): string {
  if (done.length === 0) return 'A fresh week. One step starts it.'
  const goals = new Set(done.map((step) => step.goal_id)).size
  return `${countLabel(done.length, 'step')} done across ${countLabel(goals, 'goal')}`
}

export function WeekStrip({ steps, next, onOpen, onCompleteStep }: WeekStripProps) {
  const monday = startOfMondayWeek(useNow()).toISOString()
  const done = useMemo(() => stepsDoneSince(steps, monday), [steps, monday])
  return (
    <Card as="section" aria-label="This week" className={styles.strip}>
      <div className={styles.week}>
        <p className="caption">This week</p>
        <p className={styles.line}>{weekLine(done)}</p>
      </div>
      {next.length > 0 && (
        <div className="grow">
          <p className="caption">Next small steps</p>
          <div className={styles.chips}>
            {next.map(({ goal, step }) => (
              <div key={step.id} className={`row ${styles.chip}`} data-hue={goalColor(goal)}>
                <RoundCheck
                  label={markDone(step.title)}
                  title="Mark done"
                  onToggle={() => onCompleteStep(step)}
                />
                <button type="button" title={`${step.title} · ${goal.title}`} onClick={() => onOpen(goal.id)}>
                  <span className={`truncate name ${styles.title}`}>{step.title}</span>
                  <span className={`row ${styles.goal}`}>
                    <EmojiIcon e={goal.emoji || '🎯'} size={13} />
                    <span className="truncate">{goal.title}</span>
                  </span>
                </button>
              </div>
            ))}
          </div>
        </div>
      )}
    </Card>
  )
}
