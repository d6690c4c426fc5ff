/*
 * Draws the column beside a goal's road: progress with a pace forecast, the rows other parts of
 * the application hold, the people and the logbook. Everything comes in through props, and the
 * numbers are worked out by the goal rules. The same list of people goes to the people section and
 * to the logbook, which looks up in it who did what.
 */
import type { ReactNode } from 'react'
import { format } from 'date-fns'
import { Card, Section } from '@/ui/controls/Card.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { usePainted } from '@/ui/page/usePainted.ts'
import type { GoalActivity, GoalListRow } from '../goal.ts'
import {
  goalPaceForecast,
  goalPercent,
  goalStatusBucket,
  milestoneCountLabel,
  type PaceForecast,
} from '../goalRules.ts'
import type { GoalPerson } from '../people/goalPeople.ts'
import styles from './GoalSidePanel.module.css'
import { Logbook } from './Logbook.tsx'
import { PeopleSection, type SharingPanelState } from './PeopleSection.tsx'

type GoalSidePanelProps = {
  readonly goal: GoalListRow
  /** What other parts of the application hold for the goal. */
  readonly linked: ReactNode
  /** Me first. */
  readonly people: readonly GoalPerson[]
  /** Null while Grove cannot be used. */
  readonly sharing: SharingPanelState | null
  readonly activity: readonly GoalActivity[]
}

/**
 * Each line continues the sentence after the forecast date, as in "about Mar 2, 2026, ahead of
 * your target"; an empty one ends it with a full stop. `satisfies` makes a verdict without an
 * entry a type error, while `as const` keeps the exact texts.
 */
export const paceVerdictLines = {
  ahead: { tone: 'good', line: 'ahead of your target' },
  'on-track': { tone: 'good', line: 'right on your target' },
  behind: { tone: 'warn', line: 'later than your target. Fewer steps, or a new date?' },
  'no-target': { tone: 'neutral', line: '' },
} as const satisfies Record<PaceForecast['verdict'], object>

function Pace({ goal }: { readonly goal: GoalListRow }) {
  // The forecast is measured against a clock from `useNow`, not one read during rendering. It can
  // be missing, and then a hint says what is needed for one.
  const pace = goalPaceForecast(goal, goal.progress, useNow())
  if (!pace)
    return <p className={`hint ${styles.pace}`}>Finish a few steps and a pace forecast appears here.</p>
  const { tone, line } = paceVerdictLines[pace.verdict]
  return (
    <p className={`hint ${styles.pace}`} data-tone={tone}>
      At this pace: about <b>{format(pace.eta, 'MMM d, yyyy')}</b>
      {line ? `, ${line}` : '.'}
    </p>
  )
}

/** All that belongs to a goal beside its road. */
export function GoalSidePanel(props: GoalSidePanelProps) {
  const { goal } = props
  const percent = goalPercent(goal)
  // Far down the page, and long.
  const showLogbook = usePainted()
  // An achieved goal gets no forecast. The logbook waits for `usePainted`, so the parts above it
  // do not wait for its lines.
  return (
    <Card as="aside" className={styles.panel} padding="none">
      <Section level={3} title="Progress">
        <div className={`hint ${styles.number}`}>
          <strong>{percent}%</strong>
          <span>{milestoneCountLabel(goal.completed_phases, goal.total_phases)}</span>
        </div>
        <ProgressBar label="Progress" value={percent} max={100} />
        <dl className={`hint ${styles.counts}`}>
          <dt>Milestones</dt>
          <dd>
            {goal.completed_phases} / {goal.total_phases}
          </dd>
          <dt>Steps</dt>
          <dd>
            {goal.done_steps} / {goal.total_steps}
          </dd>
        </dl>
        {goalStatusBucket(goal) !== 'achieved' && <Pace goal={goal} />}
      </Section>

      {props.linked}

      <PeopleSection people={props.people} sharing={props.sharing} />
      {showLogbook && <Logbook activity={props.activity} people={props.people} />}
    </Card>
  )
}
