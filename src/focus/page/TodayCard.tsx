import { formatMinutes } from '@/dates/dates.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { Flame } from '@/ui/icons/icons.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { goalPercent } from '../end/sessionWords.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import styles from './SideCards.module.css'

export function TodayCard({ sessions }: { readonly sessions: number }) {
  const { getTodayMinutes, getStreak, dailyGoalHours } = useTimer()
  const minutes = getTodayMinutes()
  const streak = getStreak()
  return (
    <Card as="section" aria-label="Today" className={styles.card}>
      <header>
        <h2>Today</h2>
      </header>
      <p className={styles.total}>
        <strong>{formatMinutes(minutes)}</strong> focused
        {dailyGoalHours > 0 && ` of ${formatMinutes(dailyGoalHours * 60)}`}
      </p>
      {dailyGoalHours > 0 && (
        <ProgressBar value={goalPercent(minutes, dailyGoalHours)} max={100} label="Daily goal" />
      )}
      <p className={`hint wrap ${styles.counts}`}>
        <span>
          {sessions} {sessions === 1 ? 'session' : 'sessions'}
        </span>
        <span title="Days in a row you reached your daily focus goal">
          <Flame size={14} aria-hidden />
          {streak > 0 ? `${streak} day streak` : 'No streak yet'}
        </span>
      </p>
    </Card>
  )
}
