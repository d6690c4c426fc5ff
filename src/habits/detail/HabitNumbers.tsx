import { useState, type ReactNode } from 'react'
import { createRowStore } from '@/store/rowStore.ts'
import { useRows } from '@/store/useRows.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { daysToAutomatic, timeOfDayOf, type HabitWithStats } from '../habit.ts'
import { isFilledIn, usualTimeOfDay, weakestWeekday } from '../habitInsights.ts'
import { strengthLabel } from '../habitWords.ts'
import { habitService } from '../habitService.ts'
import { HabitStrengthBar } from '../row/HabitStrength.tsx'
import styles from './HabitDetail.module.css'

const percent = (share: number) => `${Math.round(share * 100)}%`

const Figure = ({
  title,
  value,
  note,
  children,
}: {
  readonly title: string
  readonly value: ReactNode
  readonly note: string
  readonly children?: ReactNode
}) => (
  <Card as="section" className={`column ${styles.figure}`}>
    <h2>{title}</h2>
    <p className={styles.value}>{value}</p>
    {children}
    <p className="caption">{note}</p>
  </Card>
)

export function HabitNumbers({ habit }: { readonly habit: HabitWithStats }) {
  const { strength, streak, best, unit, totalDone, missedLast, todayKind } = habit.stats
  const isWeekly = unit === 'week'
  const more = habit.logs.filter((log) => log.kind === 'more').length
  const [one, many] = isWeekly ? ['week on target', 'weeks on target'] : ['scheduled day', 'scheduled days']
  const isAtRisk = missedLast && todayKind === null
  return (
    <div className={styles.figures}>
      <Figure
        title="Habit strength"
        value={percent(strength)}
        note={
          strength >= 0.9
            ? 'This runs on autopilot now.'
            : `Most habits feel automatic after about ${daysToAutomatic} days of practice.`
        }
      >
        <HabitStrengthBar strength={strength} />
      </Figure>
      <Figure
        title="Current streak"
        value={streak}
        note={(streak === 1 ? one : many) + (isAtRisk ? ' · missed last time, don’t miss twice' : '')}
      />
      <Figure title="Best streak" value={best} note={(isWeekly ? 'week' : 'day') + (best === 1 ? '' : 's')} />
      <Figure
        title="All check-ins"
        value={totalDone}
        note={`never resets${more > 0 ? ` · did more ${more}×` : ''}`}
      />
    </div>
  )
}

const createCheckIns = (habitId: string) =>
  createRowStore({
    tables: ['habit_logs'],
    read: async () => ({ checkIns: await habitService.getCheckIns(habitId) }),
    empty: { checkIns: [] },
  })

export function HabitInsights({ habit }: { readonly habit: HabitWithStats }) {
  const { rate30, strength } = habit.stats
  const weakest = weakestWeekday(habit)
  const [store] = useState(() => createCheckIns(habit.id))
  const usual = usualTimeOfDay(useRows(store, (rows) => rows.checkIns).filter((log) => !isFilledIn(log)))
  const planned = timeOfDayOf(habit).id
  return (
    <Card as="section" className={styles.panel}>
      <h2>What the data says</h2>
      <ul>
        {rate30 !== null && (
          <li>
            You showed up on <b>{percent(rate30)}</b> of scheduled days in the last 30.
            {rate30 < 0.5 && ' Try shrinking it to an even smaller version.'}
            {rate30 >= 0.85 && ' That is excellent.'}
          </li>
        )}
        {weakest && (
          <li>
            <b>{weakest.label}</b> are hardest ({percent(weakest.rate)}). Plan a smaller version or a
            different cue for that day.
          </li>
        )}
        {usual && (
          <li>
            You usually check in in the <b>{usual}</b>.
            {planned !== 'anytime' &&
              planned !== usual &&
              ` It's planned for the ${planned}; moving it might fit your day better.`}
          </li>
        )}
        <li>
          Strength: <b>{strengthLabel(strength)}</b>.{' '}
          {strength < 0.3
            ? 'Early days are the hardest. Keep it tiny.'
            : 'Keep the cue the same; consistency is doing the work.'}
        </li>
      </ul>
    </Card>
  )
}
