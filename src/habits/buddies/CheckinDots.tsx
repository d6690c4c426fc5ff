import { format } from 'date-fns'
import type { CheckinDays, CheckinKind } from '@bridge/groveRules.ts'
import { checkinStrip } from '@/friends/checkins.ts'
import styles from './HabitBuddies.module.css'

export const checkinKindLabels: Readonly<Record<CheckinKind, string>> = {
  done: 'Checked in',
  more: 'Did more',
  rest: 'Rest day',
}

/** Two weeks of somebody's days. */
export const CheckinDots = ({ days, label }: { readonly days: CheckinDays; readonly label: string }) => (
  <span className={styles.dots} role="img" aria-label={label}>
    {checkinStrip(days).map(({ day, date, kind }) => (
      <span
        key={day}
        data-kind={kind}
        title={`${format(date, 'EEE, MMM d')}: ${kind ? checkinKindLabels[kind] : 'no check-in'}`}
      />
    ))}
  </span>
)
