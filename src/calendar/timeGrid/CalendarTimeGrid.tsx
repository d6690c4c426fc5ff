import {
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
  type DragEvent,
} from 'react'
import {
  atMinutes,
  dayKey,
  formatClockTime,
  formatHourLabel,
  formatTimeRange,
  minutesOfDay,
} from '@/dates/dates.ts'
import { workMinutes } from '@/dates/workHours.ts'
import { useEscape } from '@/ui/dialogs/useEscape.ts'
import styles from './CalendarTimeGrid.module.css'
import { withoutHabits } from '../days/calendarItem.ts'
import type { CalendarDayMaps } from '../days/dayModel.ts'
import { acceptsDrag, droppedPayload, type CalendarDragPayload } from '../dragPayload.ts'
import { createGridGestures, type GridCallbacks, type Slot } from './gridGestures.ts'
import { OverflowListPopover, useOverflowList } from '../itemCard/OverflowListPopover.tsx'
import { floorTo, heightOf, hourHeight, pixelsPerMinute, type GridGesture } from './timeGrid.ts'
import { TimeGridColumn } from './TimeGridColumn.tsx'
import { useGridSize } from './useGridSize.ts'
import { AllDayCell, DayHeader } from './TimeGridHeader.tsx'

export type CalendarTimeGridProps = CalendarDayMaps &
  GridCallbacks & {
    readonly days: readonly Date[]
    readonly workStart: string
    readonly workEnd: string
    readonly now: Date
    /** Scrolled to whenever another time is given, unless it is in sight. */
    readonly revealed: Date | null
    /** Until then only what is in sight. */
    readonly drawAll: boolean
    readonly onDropExternal: (payload: CalendarDragPayload, start: Date) => void
    readonly onPickDay: (day: Date) => void
    readonly onDayMenu: (day: Date, rect: DOMRect) => void
  }

/** The gutter names those of a day without a change of the clock. */
const hours = Array.from({ length: 23 }, (_, index) => index + 1)
const dropGhostMinutes = 30

function ghostText(gesture: GridGesture, day: Date): string {
  const range = formatTimeRange(atMinutes(day, gesture.startMin), atMinutes(day, gesture.endMin))
  return gesture.mode === 'create' ? range : `${gesture.item.title} · ${range}`
}

export function CalendarTimeGrid(props: CalendarTimeGridProps) {
  const { days, now, workStart, workEnd, revealed, drawAll, onItemClick } = props
  const scroller = useRef<HTMLDivElement>(null)
  const area = useRef<HTMLDivElement>(null)
  const size = useGridSize(area, scroller)
  const columnWidth = size.width / days.length
  const { overflow, openOverflow, closeOverflow } = useOverflowList()
  const [gestures] = useState(createGridGestures)
  const { gesture, hover } = useSyncExternalStore(gestures.subscribe, gestures.getState)
  useEscape(gesture !== null, gestures.cancel)
  useLayoutEffect(() => {
    gestures.connect({ area: area.current!, scroller: scroller.current!, days, callbacks: props })
  })
  useEffect(() => () => gestures.connect(null), [gestures])
  const [drop, setDrop] = useState<Slot | null>(null)

  const todayKey = dayKey(now)
  const work = workMinutes({ workStart, workEnd })
  const firstKey = days[0] ? dayKey(days[0]) : ''

  const showsToday = days.some((day) => dayKey(day) === todayKey)
  const topHour = Math.max(0, (showsToday ? now.getHours() : Math.floor(work.from / 60)) - 1)
  const isInSight = (hour: number) => hour >= topHour && (hour - topHour) * hourHeight <= size.height
  const scrollToWork = useEffectEvent(() => {
    if (scroller.current) scroller.current.scrollTop = topHour * hourHeight
  })
  // Other days scroll the grid; the turn of an hour must not.
  useLayoutEffect(() => scrollToWork(), [firstKey, days.length])

  const reveal = useEffectEvent((time: Date) => {
    const { clientHeight, scrollTop } = scroller.current!
    const top = minutesOfDay(time) * pixelsPerMinute
    if (top < scrollTop || top + hourHeight > scrollTop + clientHeight)
      scroller.current!.scrollTop = top - hourHeight
  })
  useLayoutEffect(() => {
    if (revealed) reveal(revealed)
  }, [revealed])

  const dropSlot = (event: DragEvent): Slot => {
    const { dayIdx, minute } = gestures.pointAt({ x: event.clientX, y: event.clientY })
    return { dayIdx, startMin: floorTo(minute, 15) }
  }
  const onDrag = (event: DragEvent) => {
    if (!acceptsDrag(event)) return
    const slot = dropSlot(event)
    setDrop((shown) => (shown?.dayIdx === slot.dayIdx && shown.startMin === slot.startMin ? shown : slot))
  }
  const dropHandlers = {
    onDragEnter: onDrag,
    onDragOver: onDrag,
    onDragLeave(event: DragEvent) {
      if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setDrop(null)
    },
    onDrop(event: DragEvent) {
      setDrop(null)
      const payload = droppedPayload(event)
      const { dayIdx, startMin } = dropSlot(event)
      const day = days[dayIdx]
      if (payload && day) props.onDropExternal(payload, atMinutes(day, startMin))
    },
  }

  const place = (dayIdx: number, startMin: number) => ({
    top: startMin * pixelsPerMinute,
    left: `${(dayIdx / days.length) * 100}%`,
    width: `${100 / days.length}%`,
  })
  const moving = gesture && gesture.mode !== 'create' && gesture.moved ? gesture.item.id : null
  const gestureDay = gesture && (gesture.mode !== 'move' || gesture.moved) ? days[gesture.dayIdx] : undefined
  const columns = { gridTemplateColumns: `repeat(${days.length}, minmax(0, 1fr))` }
  const workHours = {
    '--work-from': `${work.from * pixelsPerMinute}px`,
    '--work-to': `${work.to * pixelsPerMinute}px`,
  }
  const marks = useMemo(
    () => new Map([...props.allDayByDay].map(([key, items]) => [key, withoutHabits(items)])),
    [props.allDayByDay],
  )
  const hasSessions = days.some((day) => props.sessionsByDay.has(dayKey(day)))

  return (
    <div className={styles.frame}>
      <div className={styles.card} data-gesture={gesture?.mode}>
        <div className={styles.head} data-week={days.length > 1 || undefined}>
          <span />
          <div className={styles.columns} style={columns}>
            {days.map((day) => {
              const key = dayKey(day)
              return (
                <DayHeader
                  key={key}
                  day={day}
                  isToday={key === todayKey}
                  isPast={key < todayKey}
                  isRest={props.restByDay.get(key)?.some((rest) => rest.all_day) ?? false}
                  load={props.loadByDay.get(key)}
                  holiday={props.holidaysByDay.get(key)}
                  fresh={props.freshByDay.get(key)}
                  habits={marks.get(key)?.habits}
                  onItemClick={onItemClick}
                  hasOptions={drawAll}
                  onOpen={props.onPickDay}
                  onMenu={props.onDayMenu}
                />
              )
            })}
          </div>
          <span className={styles.allDayLabel}>all day</span>
          <div className={styles.columns} style={columns}>
            {days.map((day) => {
              const key = dayKey(day)
              return (
                <AllDayCell
                  key={key}
                  day={day}
                  items={marks.get(key)?.others}
                  isToday={key === todayKey}
                  onItemClick={onItemClick}
                  onOverflow={openOverflow}
                />
              )
            })}
          </div>
        </div>
        <div ref={scroller} className={styles.scroller} tabIndex={0} role="group" aria-label="Hours">
          <div className={styles.body}>
            <div className={styles.gutter} aria-hidden>
              {(drawAll ? hours : hours.filter(isInSight)).map((hour) => (
                <span key={hour} style={{ top: hour * hourHeight }}>
                  {formatHourLabel(new Date(2000, 0, 1, hour))}
                </span>
              ))}
            </div>
            <div
              ref={area}
              className={styles.columns}
              style={{ ...columns, ...workHours }}
              {...gestures.areaHandlers}
              {...dropHandlers}
            >
              {days.map((day, dayIdx) => {
                const key = dayKey(day)
                return (
                  <TimeGridColumn
                    key={key}
                    day={day}
                    dayIdx={dayIdx}
                    items={props.timedByDay.get(key)}
                    rest={props.restByDay.get(key)}
                    sessions={props.sessionsByDay.get(key)}
                    columnWidth={columnWidth}
                    drawAll={drawAll}
                    sightFrom={topHour * 60}
                    sightMinutes={size.height / pixelsPerMinute}
                    now={key === todayKey ? now : null}
                    isPastDay={key < todayKey}
                    draggingId={moving}
                    gestures={gestures}
                    onItemClick={onItemClick}
                    onOverflow={openOverflow}
                  />
                )
              })}
              {hover && !drop && days[hover.dayIdx] && (
                <div className={styles.hover} style={{ ...place(hover.dayIdx, hover.startMin), height: 22 }}>
                  <span>+ {formatClockTime(atMinutes(days[hover.dayIdx]!, hover.startMin))}</span>
                </div>
              )}
              {drop && days[drop.dayIdx] && (
                <div
                  className={styles.ghost}
                  data-short
                  data-at-end={drop.dayIdx * 2 >= days.length || undefined}
                  data-hue="blue"
                  style={{
                    ...place(drop.dayIdx, drop.startMin),
                    height: dropGhostMinutes * pixelsPerMinute,
                  }}
                >
                  <span>Drop at {formatClockTime(atMinutes(days[drop.dayIdx]!, drop.startMin))}</span>
                </div>
              )}
              {gesture && gestureDay && (
                <div
                  className={styles.ghost}
                  data-at-end={gesture.dayIdx * 2 >= days.length || undefined}
                  data-short={gesture.endMin - gesture.startMin < 45 || undefined}
                  data-hue={gesture.mode === 'create' ? 'violet' : gesture.item.color || 'blue'}
                  style={{
                    ...place(gesture.dayIdx, gesture.startMin),
                    height: heightOf(gesture.startMin, gesture.endMin),
                  }}
                >
                  <span aria-live="polite">{ghostText(gesture, gestureDay)}</span>
                </div>
              )}
            </div>
          </div>
        </div>
      </div>
      {hasSessions && (
        <p className={`row caption ${styles.legend}`}>
          <i /> Green bars show the time you actually focused (sessions of 5 minutes or more)
        </p>
      )}
      {overflow && <OverflowListPopover {...overflow} onItemClick={onItemClick} onClose={closeOverflow} />}
    </div>
  )
}
