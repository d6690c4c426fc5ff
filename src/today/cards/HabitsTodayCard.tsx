import { useState } from 'react'
import type { HabitWithStats } from '@/habits/habit.ts'
import { HabitGlyph } from '@/habits/HabitGlyph.tsx'
import { SproutIcon } from '@/habits/SproutIcon.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Check, Flame } from '@/ui/icons/icons.tsx'
import { useHeldPlaces } from '@/ui/page/useHeldPlaces.ts'
import styles from './HabitsTodayCard.module.css'
import { Invitation, TextLink } from './Invitation.tsx'

const firstRows = 5

function lineOf({ completedToday, stats, tiny_version, schedule_type }: HabitWithStats): string {
  const line = completedToday
    ? 'Done for today'
    : stats.missedLast
      ? "Missed last time. Don't miss twice."
      : tiny_version
        ? `Tiny version: ${tiny_version}`
        : 'Two minutes is enough'
  return schedule_type === 'weekly' ? `${line} (${stats.week.done} of ${stats.week.target} this week)` : line
}

type HabitsTodayCardProps = {
  /** In the order of the day. */
  readonly habits: readonly HabitWithStats[]
  /** Checks a habit in, or takes that back. */
  readonly onToggle: (habit: HabitWithStats) => void
}

export function HabitsTodayCard({ habits, onToggle }: HabitsTodayCardProps) {
  const [showsAll, setShowsAll] = useState(false)
  const { asPlaced, onClickCapture } = useHeldPlaces(habits)
  if (habits.length === 0)
    return (
      <Invitation picture={<SproutIcon size={20} progress={0.4} />}>
        No habits due today. <TextLink to="/habits">Build one in Habits</TextLink>
      </Invitation>
    )
  const done = habits.filter((habit) => habit.completedToday).length
  const isLast = (habit: HabitWithStats) => Number(asPlaced(habit).completedToday)
  const rows = habits.toSorted((a, b) => isLast(a) - isLast(b))
  return (
    <>
      <p className="hint" aria-live="polite">
        {done === habits.length ? 'All checked in today.' : `${done} of ${habits.length} checked in`}
      </p>
      <ul className={styles.habits} onClickCapture={onClickCapture}>
        {(showsAll ? rows : rows.slice(0, firstRows)).map((habit) => (
          <HabitLine key={habit.id} habit={habit} onToggle={onToggle} />
        ))}
      </ul>
      {habits.length > firstRows && (
        <Button size="sm" variant="quiet" className={styles.more} onClick={() => setShowsAll(!showsAll)}>
          {showsAll ? 'Show fewer' : `Show ${habits.length - firstRows} more`}
        </Button>
      )}
    </>
  )
}

function HabitLine({
  habit,
  onToggle,
}: {
  readonly habit: HabitWithStats
  readonly onToggle: HabitsTodayCardProps['onToggle']
}) {
  const { title, completedToday, stats } = habit
  return (
    <li className="row" data-hue={habit.color || 'teal'} data-done={completedToday || undefined}>
      <button
        type="button"
        className={`centred ${styles.check}`}
        aria-label={
          completedToday ? `Undo check-in for ${title}` : `Check in ${title}: ${habit.tiny_version || title}`
        }
        onClick={() => onToggle(habit)}
      >
        {completedToday ? (
          <Check size={18} strokeWidth={2.5} />
        ) : habit.emoji ? (
          <HabitGlyph emoji={habit.emoji} size={18} />
        ) : (
          '•'
        )}
      </button>
      <div className={`name grow ${styles.words}`}>
        <p>{title}</p>
        <p className={styles.line} data-missed={(!completedToday && stats.missedLast) || undefined}>
          {lineOf(habit)}
        </p>
      </div>
      {stats.streak > 1 && (
        <span className={`row hint ${styles.streak}`} title={`${stats.streak} ${stats.unit} streak`}>
          <Flame size={14} />
          {stats.streak}
        </span>
      )}
    </li>
  )
}
