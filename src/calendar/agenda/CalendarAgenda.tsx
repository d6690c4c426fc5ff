import { addDays, format } from 'date-fns'
import { dayKey, formatTimeRange } from '@/dates/dates.ts'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { CalendarDays, PartyPopper } from '@/ui/icons/icons.tsx'
import styles from './CalendarAgenda.module.css'
import { CalendarItemKindIcon } from '../itemCard/CalendarItemKindIcon.tsx'
import type { CalendarItem } from '../days/calendarItem.ts'
import type { CalendarDayMaps } from '../days/dayModel.ts'

type CalendarAgendaProps = Pick<CalendarDayMaps, 'timedByDay' | 'allDayByDay' | 'holidaysByDay'> & {
  readonly days: readonly Date[]
  readonly now: Date
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
  readonly onPickDay: (day: Date) => void
}

/** The next days as a list; days without anything are left out. */
export function CalendarAgenda({
  days,
  now,
  timedByDay,
  allDayByDay,
  holidaysByDay,
  onItemClick,
  onPickDay,
}: CalendarAgendaProps) {
  const todayKey = dayKey(now)
  const tomorrowKey = dayKey(addDays(now, 1))
  const entries = days.map((day) => {
    const key = dayKey(day)
    return { day, key, items: [...(allDayByDay.get(key) ?? []), ...(timedByDay.get(key) ?? [])] }
  })

  if (entries.every(({ items }) => items.length === 0)) {
    return (
      <div className={styles.agenda}>
        <EmptyState
          icon={<CalendarDays size={32} />}
          title="A clear stretch"
          text={`Nothing planned in ${entries[0]?.key === todayKey ? 'the next' : 'these'} two weeks. Plan your week, or drag something from "To plan" into a day.`}
        />
      </div>
    )
  }

  const nameOf = (day: Date, key: string) =>
    key === todayKey ? 'Today' : key === tomorrowKey ? 'Tomorrow' : format(day, 'EEEE')
  return (
    <div className={styles.agenda}>
      {entries
        .filter(({ key, items }) => items.length > 0 || key === todayKey)
        .map(({ day, key, items }) => (
          <section key={key} className={styles.day} data-today={key === todayKey || undefined}>
            <button
              type="button"
              className={`column hint pressable ${styles.date}`}
              onClick={() => onPickDay(day)}
            >
              <b>{nameOf(day, key)}</b>
              <span>{format(day, 'MMM d')}</span>
              {holidaysByDay.has(key) && (
                <span className={styles.holiday}>
                  <PartyPopper size={12} aria-hidden /> {holidaysByDay.get(key)}
                </span>
              )}
            </button>
            <div className={styles.items}>
              {items.length === 0 && <p>Nothing planned.</p>}
              {items.map((item) => (
                <button
                  key={item.id}
                  type="button"
                  className={`row pressable ${styles.item}`}
                  data-hue={item.color || 'blue'}
                  data-done={item.done || undefined}
                  data-late={item.late || undefined}
                  onClick={(event) => onItemClick(item, event.currentTarget.getBoundingClientRect())}
                >
                  <span className={`hint ${styles.time}`}>
                    {item.allDay ? 'All day' : formatTimeRange(item.start, item.end)}
                  </span>
                  <i className={styles.dot} />
                  <span className={`truncate ${styles.title}`}>
                    <CalendarItemKindIcon item={item} size={13} /> {item.label ?? item.title}
                  </span>
                  {item.sub && <span className={`truncate hint ${styles.sub}`}>{item.sub}</span>}
                </button>
              ))}
            </div>
          </section>
        ))}
    </div>
  )
}
