import { format } from 'date-fns'
import { memo, type CSSProperties } from 'react'
import { formatClockTime, formatTimeRange, minutesOfDay } from '@/dates/dates.ts'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Check, Repeat } from '@/ui/icons/icons.tsx'
import type { CalendarItem } from '../days/calendarItem.ts'
import type { GridGestures } from './gridGestures.ts'
import { heightOf, hourHeight, lengthOf, pixelsPerMinute } from './timeGrid.ts'
import styles from './TimeGridBlock.module.css'

export type BlockHandlers = {
  readonly gestures: GridGestures
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
}

const minHeight = 22
const lineHeight = 15.6
/** From here on the words stay in sight while the grid scrolls. The browser gives each that does a layer of its own. */
const tallFrom = 2 * hourHeight
const percent = (share: number) => `${share * 100}%`

function placeOf(item: CalendarItem) {
  const { col = 0, cols = 1 } = item
  const from = minutesOfDay(item.start)
  const height = Math.max(minHeight, heightOf(from, from + lengthOf(item)) - 2)
  return {
    height,
    style: {
      top: from * pixelsPerMinute,
      height,
      left: `calc(${percent(col / cols)} + 2px)`,
      width: `calc(${percent(1 / cols)} - 6px)`,
    },
  }
}

export const TimeGridBlock = memo(function TimeGridBlock({
  item,
  dayIdx,
  columnWidth,
  past,
  dragging,
  hasHandle,
  gestures,
  onItemClick,
}: BlockHandlers & {
  readonly item: CalendarItem
  readonly dayIdx: number
  readonly columnWidth: number
  readonly past: boolean
  readonly dragging: boolean
  readonly hasHandle: boolean
}) {
  const { height, style } = placeOf(item)
  const narrow = columnWidth / (item.cols ?? 1) < 72
  const size = height < 28 ? 'tiny' : height < 38 ? 'short' : 'full'
  const allLines = Math.floor((height - 6) / lineHeight)
  const lines = Math.max(1, allLines - (narrow ? 0 : 1))
  const range = formatTimeRange(item.start, item.end)
  const isTall = height >= tallFrom - 2
  const words = (
    <>
      <span className={`clamp ${styles.title}`}>
        {narrow ? (
          item.title
        ) : (
          <>
            {item.done && <Check size={12} strokeWidth={2.5} aria-hidden />}
            <EmojiIcon e={item.emoji} /> {item.title}
            {item.recurring && <Repeat className={styles.repeat} size={10} strokeWidth={2.25} aria-hidden />}
          </>
        )}
      </span>
      {size === 'full' && !narrow && (
        <span className={styles.time}>
          {/* The first space parts it from the title for those who hear both. */}
          {/* Without room, the end is on the next line of a tall block, and cut off in others, with its dash. */}
          <span>{` ${formatClockTime(item.start)}${isTall ? ' –' : ''}`}</span>
          <span>{`${isTall ? '' : ' –'} ${formatClockTime(item.end)}`}</span>
          {item.sub && (
            <span className={`truncate ${styles.sub}`}>{`${isTall ? ' ' : ' · '}${item.sub}`}</span>
          )}
        </span>
      )}
    </>
  )
  return (
    <div
      role="button"
      tabIndex={0}
      className={styles.block}
      style={{ ...style, '--lines': lines } as CSSProperties}
      title={`${item.title} · ${range}`}
      aria-label={[
        `${item.title} ${range}`,
        item.sub,
        item.done && 'done',
        format(item.start, 'EEEE, MMMM d'),
      ]
        .filter(Boolean)
        .join(' · ')}
      aria-keyshortcuts={item.movable ? 'Shift+ArrowUp Shift+ArrowDown Control+Shift+ArrowDown' : undefined}
      data-item={item.id}
      data-kind={item.kind}
      data-hue={item.color || 'blue'}
      data-size={size}
      data-narrow={narrow || undefined}
      data-past={past || undefined}
      data-done={item.done || undefined}
      data-dragging={dragging || undefined}
      onPointerDown={(event) => gestures.pressBlock(event, item, 'block')}
      onClick={(event) => {
        // A press on a movable block ends in the grid; only a click without a pointer arrives here alone.
        if (!item.movable || event.detail === 0)
          onItemClick(item, event.currentTarget.getBoundingClientRect())
      }}
      onKeyDown={(event) => {
        if ((event.key === 'Enter' || event.key === ' ') && !event.ctrlKey) {
          event.preventDefault()
          onItemClick(item, event.currentTarget.getBoundingClientRect())
        } else gestures.pressKey(event, item, dayIdx)
      }}
    >
      {isTall ? <span className={styles.words}>{words}</span> : words}
      {hasHandle && (
        <span className={styles.handle} onPointerDown={(event) => gestures.pressBlock(event, item, 'end')} />
      )}
    </div>
  )
})

/** Stands for the items that found no column. */
export function OverflowBlock({
  item,
  onOpen,
}: {
  readonly item: Extract<CalendarItem, { kind: 'more' }>
  readonly onOpen: (item: Extract<CalendarItem, { kind: 'more' }>, rect: DOMRect) => void
}) {
  const names = item.hidden.map((hidden) => `${formatClockTime(hidden.start)} ${hidden.title}`)
  return (
    <button
      type="button"
      className={styles.more}
      style={placeOf(item).style}
      title={names.join('\n')}
      aria-label={`${item.hidden.length} more events. Show the list.`}
      onClick={(event) => onOpen(item, event.currentTarget.getBoundingClientRect())}
    >
      {item.title}
    </button>
  )
}
