import { Check, Snowflake } from '@/ui/icons/icons.tsx'
import { dayWords, type StripDay } from './lastWeek.ts'
import styles from './WeekStrip.module.css'

export const WeekStrip = ({ days }: { readonly days: readonly StripDay[] }) => (
  <div className={styles.week}>
    <p className="caption">Last 7 days</p>
    <ol className={styles.strip}>
      {days.map(({ key, weekday, state, isToday }) => (
        <li
          key={key}
          className={`caption ${styles.day}`}
          data-state={state}
          data-today={isToday || undefined}
          title={`${weekday}: ${dayWords[state].hint}`}
        >
          <span className={`centred ${styles.dot}`}>
            {state === 'showed' && <Check size={14} />}
            {state === 'iced' && <Snowflake size={13} />}
          </span>
          <span aria-hidden="true">{weekday.slice(0, 2)}</span>
          <span className="visually-hidden">
            {weekday}: {dayWords[state].aloud}
          </span>
        </li>
      ))}
    </ol>
  </div>
)
