import { Card } from '@/ui/controls/Card.tsx'
import { ArrowUp, CalendarClock, CheckCircle2, ChevronRight, Timer } from '@/ui/icons/icons.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { useNeedDateSnooze } from './attentionSnooze.ts'
import { DateReminderBadge } from '../item/DateReminderBadge.tsx'
import styles from './ProgressCard.module.css'
import { formatMinutes } from '../task.ts'
import type { WeekTaskStats } from '../taskRules.ts'

export type TaskProgressCardProps = {
  readonly stats: WeekTaskStats
  readonly focusMinutesToday: number
  readonly dailyGoalHours: number
  /** Opens the dialog for all tasks that need a new date. */
  readonly onReschedule: () => void
}

function doneTodayLine(done: number): string {
  if (done === 0) return 'The first one is the hardest. Start small.'
  if (done === 1) return 'Nice start. Keep the momentum.'
  return done <= 3 ? 'Good progress today.' : 'Strong day. Remember to rest too.'
}

export function TaskProgressCard({
  stats,
  focusMinutesToday,
  dailyGoalHours,
  onReschedule,
}: TaskProgressCardProps) {
  const goal = Math.max(0, Number(dailyGoalHours) || 0) * 60
  return (
    <Card as="section" padding="none" aria-labelledby="task-progress-title" className={styles.card}>
      <div>
        <h2 id="task-progress-title" className={`caption ${styles.label}`}>
          Your progress
        </h2>
        <p className={`name ${styles.today}`}>
          <strong>{stats.doneToday}</strong> done today
        </p>
        <p className="caption">{doneTodayLine(stats.doneToday)}</p>
      </div>

      <div>
        <p className={`row ${styles.fact}`}>
          This week
          <strong>{stats.thisWeek}</strong>
        </p>
        <WeekDelta stats={stats} />
      </div>

      <div>
        <p className={`row ${styles.fact}`}>
          Active days
          <strong>{stats.activeCount} of 7</strong>
        </p>
        <ul aria-label="Days this week with a finished task" className={styles.days}>
          {stats.activeDays.map((day) => (
            <li
              key={day.key}
              className="centred caption"
              title={day.active ? `${day.name}: tasks done` : day.name}
              data-active={day.active || undefined}
              data-today={day.isToday || undefined}
              data-future={day.isFuture || undefined}
            >
              {day.label}
            </li>
          ))}
        </ul>
      </div>

      <div>
        <p className={`row ${styles.fact}`}>
          <Timer size={15} />
          Focus time today
          <strong>{formatMinutes(focusMinutesToday)}</strong>
        </p>
        {goal > 0 && (
          <>
            <ProgressBar
              label="Focus time of your daily goal"
              value={focusMinutesToday}
              max={goal}
              className={styles.goal}
            />
            <p className="caption">of your {formatMinutes(goal)} daily goal</p>
          </>
        )}
      </div>

      <DateReminder count={stats.needNewDate.length} onReschedule={onReschedule} />
    </Card>
  )
}

function WeekDelta({ stats: { thisWeek, lastWeekSoFar, delta } }: { readonly stats: WeekTaskStats }) {
  if (thisWeek === 0 && lastWeekSoFar === 0) return <p className="caption">Nothing yet this week</p>
  if (delta > 0)
    return (
      <p className={`row caption ${styles.more}`}>
        <ArrowUp size={13} strokeWidth={2.25} />
        {delta} more than this time last week
      </p>
    )
  return (
    <p className="caption">
      {delta === 0 ? 'Same pace as last week' : `${-delta} fewer than this time last week`}
    </p>
  )
}

function DateReminder({
  count,
  onReschedule,
}: {
  readonly count: number
  readonly onReschedule: () => void
}) {
  const { quiet, snooze } = useNeedDateSnooze()
  if (count === 0)
    return (
      <p className={`row hint ${styles.onTrack}`}>
        <CheckCircle2 size={16} />
        All deadlines on track
      </p>
    )
  const text = count === 1 ? '1 task needs a new date' : `${count} tasks need a new date`
  return (
    <div className={styles.reminder}>
      <button
        type="button"
        className={`row ${styles.reschedule}`}
        data-calling={!quiet || undefined}
        onClick={onReschedule}
      >
        <CalendarClock size={16} />
        <span>{text}</span>
        <ChevronRight size={15} />
      </button>
      {!quiet && (
        <span className={styles.badge}>
          <DateReminderBadge
            label={`${text}. Pick new dates`}
            onReschedule={onReschedule}
            onSnooze={snooze}
          />
        </span>
      )}
    </div>
  )
}
