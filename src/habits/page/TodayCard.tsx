/*
 * Shows today's progress as a ring with a growing sprout, beside one or two lines of text. The
 * counts and the lines both come from the same `HabitDay`, so they describe the same set of
 * habits.
 */
import { Card } from '@/ui/controls/Card.tsx'
import { SproutIcon } from '../SproutIcon.tsx'
import { todayLines, type HabitDay } from './habitDay.ts'
import styles from './HabitsPage.module.css'

const radius = 26
/**
 * One dash as long as the whole ring, about 163.4. Shifting it hides the undone part: at 1 of 4
 * the offset is about 122.5, so a quarter stays visible.
 */
const circumference = 2 * Math.PI * radius

/** How much of the day is done; the sprout inside grows with it. */
export function TodayRing({ done, total }: { readonly done: number; readonly total: number }) {
  // A day without habits would otherwise divide 0 by 0 and pass NaN to the ring and the sprout.
  const share = total === 0 ? 0 : done / total
  return (
    <span className={`centred ${styles.todayRing}`} aria-hidden>
      <svg viewBox="0 0 64 64">
        <circle cx="32" cy="32" r={radius} />
        <circle
          cx="32"
          cy="32"
          r={radius}
          transform="rotate(-90 32 32)"
          strokeDasharray={circumference}
          strokeDashoffset={circumference * (1 - share)}
        />
      </svg>
      <SproutIcon size={24} progress={share} />
    </span>
  )
}

export function TodayCard({ day }: { readonly day: HabitDay }) {
  // The second line can be missing, and then its paragraph is left out.
  const [line, more] = todayLines(day)
  return (
    <Card
      className={`row ${styles.today}`}
      data-full={(day.ring.length > 0 && day.done === day.ring.length) || undefined}
    >
      <TodayRing done={day.done} total={day.ring.length} />
      <div>
        <p className={`caption ${styles.caption}`}>Today</p>
        <p className={styles.todayLine} aria-live="polite">
          {line}
        </p>
        {more && <p className="hint">{more}</p>}
      </div>
    </Card>
  )
}
