import { format } from 'date-fns'
import { useMemo } from 'react'
import { parseDateValue } from '@/dates/dates.ts'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import type { GoalListRow, GoalPhase } from '../goal.ts'
import { byGoal } from '../goalLists.ts'
import { goalColor, goalHorizonLabel, goalStatusBucket } from '../goalRules.ts'
import styles from './GoalTimeline.module.css'
import { goalStart, timelineRange, type TimelineRange } from './timeline.ts'

type GoalTimelineProps = {
  readonly goals: readonly GoalListRow[]
  /** Of every goal, shown or not. */
  readonly milestones: readonly GoalPhase[]
  readonly onOpen: (id: string) => void
}

const dayText = (date: Date) => format(date, 'MMM d')

/** The goals on one scale of months, each with its milestones where they are due. */
export function GoalTimeline({ goals, milestones, onOpen }: GoalTimelineProps) {
  const now = useNow()
  const range = useMemo(() => timelineRange(goals, milestones, now), [goals, milestones, now])
  const milestonesOf = useMemo(() => byGoal(milestones), [milestones])
  if (goals.length === 0) return null

  return (
    <div className={styles.timeline}>
      <div className={styles.row} aria-hidden="true">
        <span />
        <div className={`caption ${styles.months}`}>
          {range.months.map(({ key, label, at }) => (
            <span key={key} style={{ left: `${at}%` }}>
              {label}
            </span>
          ))}
        </div>
      </div>
      <ul>
        {goals.map((goal) => (
          <TimelineRow
            key={goal.id}
            goal={goal}
            milestones={milestonesOf.get(goal.id) ?? []}
            range={range}
            now={now}
            onOpen={onOpen}
          />
        ))}
      </ul>
      <div className={styles.lines} aria-hidden="true">
        <div>
          {range.months.map(({ key, at }) => (
            <span key={key} style={{ left: `${at}%` }} />
          ))}
          <span data-today style={{ left: `${range.at(now)}%` }}>
            <em>Today</em>
          </span>
        </div>
      </div>
    </div>
  )
}

type TimelineRowProps = {
  readonly goal: GoalListRow
  readonly milestones: readonly GoalPhase[]
  readonly range: TimelineRange
  readonly now: Date
  readonly onOpen: (id: string) => void
}

function TimelineRow({ goal, milestones, range, now, onOpen }: TimelineRowProps) {
  const isAchieved = goalStatusBucket(goal) === 'achieved'
  const start = goalStart(goal) ?? now
  const end = parseDateValue(goal.deadline)
  const left = range.at(start)
  return (
    <li className={styles.row} data-hue={goalColor(goal)}>
      <button
        type="button"
        className={`row ${styles.label}`}
        title={goal.title}
        onClick={() => onOpen(goal.id)}
      >
        <EmojiIcon e={isAchieved ? '🏆' : goal.emoji || '🎯'} size={16} />
        <span className="name truncate">{goal.title}</span>
      </button>
      <div className={styles.track} onClick={() => onOpen(goal.id)}>
        <span
          className={styles.bar}
          data-open={!end || undefined}
          data-late={goalHorizonLabel(goal, now).tone === 'late' || undefined}
          title={end ? `${dayText(start)} → ${format(end, 'MMM d, yyyy')}` : 'No target date'}
          style={{ left: `${left}%`, width: `${Math.max(0, (end ? range.at(end) : 100) - left)}%` }}
        />
        {milestones.map(({ id, title, deadline, status }) => {
          const due = parseDateValue(deadline)
          return (
            due && (
              <span
                key={id}
                className={styles.mark}
                data-done={status === 'completed' || undefined}
                title={`${title} · ${dayText(due)}`}
                style={{ left: `${range.at(due)}%` }}
              />
            )
          )
        })}
      </div>
    </li>
  )
}
