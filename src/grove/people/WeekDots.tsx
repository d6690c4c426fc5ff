import styles from './people.module.css'

const weekdays = ['M', 'T', 'W', 'T', 'F', 'S', 'S']

/** On which days of this week, Monday first, a friend showed up. */
export function WeekDots({ week }: { readonly week: readonly boolean[] | null | undefined }) {
  if (week?.length !== weekdays.length) return null
  return (
    <span
      role="img"
      aria-label={`Showed up on ${week.filter(Boolean).length} of 7 days this week`}
      className={styles.week}
    >
      {weekdays.map((letter, day) => (
        <span key={day} title={letter} data-on={week[day] || undefined} />
      ))}
    </span>
  )
}
