import { addMinutes, format } from 'date-fns'
import { memo, useMemo } from 'react'
import { atMinutes, formatClockTime, formatDuration, formatTimeRange, minutesOfDay } from '@/dates/dates.ts'
import { Moon } from '@/ui/icons/icons.tsx'
import { isWeekend, type CalendarItem } from '../days/calendarItem.ts'
import type { SessionBar } from '../days/dayModel.ts'
import type { DayRest } from '../days/freeSlot.ts'
import type { OpenOverflow } from '../itemCard/OverflowListPopover.tsx'
import { layoutDay, pixelsPerMinute } from './timeGrid.ts'
import { OverflowBlock, TimeGridBlock, type BlockHandlers } from './TimeGridBlock.tsx'
import styles from './TimeGridColumn.module.css'

const noItems: readonly never[] = []

const restItem = (rest: DayRest, day: Date): CalendarItem => ({
  id: `rest-${rest.id}`,
  kind: 'rest',
  title: rest.label || 'Rest',
  ref: rest,
  start: atMinutes(day, rest.from),
  end: atMinutes(day, rest.to),
})

const sessionText = ({ minutes, task_title, start }: SessionBar) =>
  `Focused ${formatDuration(minutes)}${task_title ? ` on ${task_title}` : ''} · ${formatClockTime(start)}`

/** One day of the time grid. A drag elsewhere leaves it as it is. */
export const TimeGridColumn = memo(function TimeGridColumn({
  day,
  dayIdx,
  items = noItems,
  rest = noItems,
  sessions = noItems,
  columnWidth,
  drawAll,
  sightFrom,
  sightMinutes,
  now,
  isPastDay,
  draggingId,
  onOverflow,
  ...handlers
}: BlockHandlers & {
  readonly day: Date
  readonly dayIdx: number
  readonly items?: readonly CalendarItem[] | undefined
  readonly rest?: readonly DayRest[] | undefined
  readonly sessions?: readonly SessionBar[] | undefined
  readonly columnWidth: number
  /** Until then only what is in sight. */
  readonly drawAll: boolean
  readonly sightFrom: number
  readonly sightMinutes: number
  /** Only for today. */
  readonly now: Date | null
  readonly isPastDay: boolean
  readonly draggingId: string | null
  readonly onOverflow: OpenOverflow
}) {
  const dayTitle = format(day, 'EEE, MMM d')
  const blocks = useMemo(() => layoutDay(items, day, columnWidth), [items, day, columnWidth])
  const from = atMinutes(day, sightFrom)
  const to = addMinutes(from, sightMinutes)
  const isInSight = ({ start, end }: CalendarItem) => end > from && start < to
  const isPast = (item: CalendarItem) => (now ? item.end <= now : isPastDay)
  return (
    <div
      role="group"
      aria-label={dayTitle}
      className={styles.column}
      data-column={dayIdx}
      data-today={now !== null || undefined}
      data-weekend={isWeekend(day) || undefined}
    >
      {rest.map((block) => (
        <button
          key={block.id}
          type="button"
          className={`caption ${styles.rest}`}
          style={{ top: block.from * pixelsPerMinute, height: (block.to - block.from) * pixelsPerMinute }}
          onClick={(event) =>
            handlers.onItemClick(restItem(block, day), event.currentTarget.getBoundingClientRect())
          }
        >
          <span className="inline">
            <Moon size={12} aria-hidden /> {block.label || 'Rest'}
          </span>
        </button>
      ))}
      {(drawAll ? blocks : blocks.filter(isInSight)).map((item) =>
        item.kind === 'more' ? (
          <OverflowBlock
            key={item.id}
            item={item}
            onOpen={({ start, end, all }, rect) =>
              onOverflow(
                `${dayTitle} · ${formatTimeRange(start, end)}`,
                [...all].sort((a, b) => a.start.getTime() - b.start.getTime()),
                rect,
              )
            }
          />
        ) : (
          <TimeGridBlock
            key={item.id}
            {...handlers}
            item={item}
            dayIdx={dayIdx}
            columnWidth={columnWidth}
            past={isPast(item)}
            dragging={item.id === draggingId}
            // Found only by the pointer, it may come a moment later.
            hasHandle={drawAll && item.resizable === true}
          />
        ),
      )}
      {sessions.map((session) => (
        <div
          key={session.id}
          className={styles.focus}
          style={{
            top: minutesOfDay(session.start) * pixelsPerMinute,
            height: Math.max(14, session.minutes * pixelsPerMinute),
          }}
          title={sessionText(session)}
        />
      ))}
      {now && (
        <div
          className={styles.now}
          style={{ top: minutesOfDay(now) * pixelsPerMinute }}
          title={`Now, ${formatClockTime(now)}`}
        />
      )}
    </div>
  )
})
