/*
 * Checks the arithmetic of grid gestures and the folding of overlapping blocks, without a DOM.
 * Gestures are started by the same functions that the grid uses and then fed with points, each
 * given twice: as a minute of the day and as a place on the screen. Both matter, since the minute
 * decides where a block snaps and the pixels decide whether the hand has moved at all.
 */
import { describe, expect, test } from 'vitest'
import { atMinutes } from '@/dates/dates.ts'
import type { CalendarItem } from '../days/calendarItem.ts'
import {
  createdRange,
  followPointer,
  layoutDay,
  pixelsPerMinute,
  startCreate,
  startMove,
  startResize,
  stepGesture,
} from './timeGrid.ts'

/**
 * Months count from 0, so this is 5 March in local time, as are the clock times below, which name
 * no zone.
 */
const day = new Date(2026, 2, 5)
const at = (clock: string) => new Date(`2026-03-05T${clock}`)
const minute = (clock: string) => at(clock).getHours() * 60 + at(clock).getMinutes()
const item = (from: string, to: string) =>
  ({ id: `${from}-${to}`, kind: 'event', title: from, start: at(from), end: at(to) }) as CalendarItem
const nowhere = { x: 0, y: 0 }

describe('time grid', () => {
  test.each([
    ['a press', '10:07', '10:07', '10:00', '11:00'],
    ['a shiver', '10:07', '10:12', '10:00', '11:00'],
    ['down', '10:07', '11:20', '10:00', '11:15'],
    ['up, keeping the quarter of an hour that was pressed', '10:07', '09:20', '09:15', '10:15'],
    ['a press late in the evening', '23:40', '23:40', '23:30', '24:00'],
  ])('draws an event: %s', (_, press, release, start, end) => {
    // The pointer ends in column 3, but a drawing stays in the column where it began. At 0.8
    // pixels a minute the shiver of five minutes is 4 pixels, just within the tremor, although
    // 10:12 already snaps to 10:15.
    const gesture = followPointer(
      startCreate({ dayIdx: 0, minute: minute(press) }, nowhere),
      { dayIdx: 3, minute: minute(release) },
      { x: 0, y: (minute(release) - minute(press)) * 0.8 },
    )
    const midnight = new Date(2026, 2, 6)
    expect(gesture.dayIdx).toBe(0)
    expect(createdRange(gesture as Parameters<typeof createdRange>[0], day)).toEqual({
      start: at(start),
      end: end === '24:00' ? midnight : at(end),
    })
  })

  test('a block follows the pointer with its length, to the end of the day at most', () => {
    const block = item('10:00', '10:20')
    // Grabbed ten minutes below its start. At minute 678 the start would be 668, which snaps to
    // 675, and the 20 minutes of length give 695.
    const start = startMove(block, { dayIdx: 1, minute: 610 }, nowhere, {} as DOMRect)
    expect(followPointer(start, { dayIdx: 1, minute: 611 }, { x: 0, y: 3 }).moved).toBe(false)
    expect(followPointer(start, { dayIdx: 2, minute: 678 }, { x: 9, y: 50 })).toMatchObject({
      dayIdx: 2,
      startMin: 675,
      endMin: 695,
      moved: true,
    })
    // The start is held at 1420, off the quarter-hour steps, so that the whole length fits before
    // midnight.
    expect(followPointer(start, { dayIdx: 1, minute: 1440 }, { x: 0, y: 99 })).toMatchObject({ endMin: 1440 })
  })

  test('a party past midnight keeps its hour on another day', () => {
    // Three hours long, from minute 1380 to 1560. Were it held to midnight like other blocks, its
    // start would be pushed back to 1260.
    const party = { ...item('23:00', '23:30'), end: new Date(2026, 2, 6, 2) } as CalendarItem
    const start = startMove(party, { dayIdx: 1, minute: 1390 }, nowhere, {} as DOMRect)
    const moved = { startMin: 1380, endMin: 1560, dayIdx: 2 }
    expect(followPointer(start, { dayIdx: 2, minute: 1390 }, { x: 99, y: 0 })).toMatchObject(moved)
    expect(stepGesture(start, 1, 0, 7)).toMatchObject(moved)
  })

  test.each([
    ['is never shorter than a quarter of an hour', 600, 660, [655, 300], 615],
    ['never ends after midnight', 600, 660, [655, 1440], 1440],
    ['keeps an odd end under a shiver', 540, 620, [610, 612, 607], 620],
    ['gets a round end instead of an odd one', 540, 620, [613, 590, 613], 615],
    ['grows from a quarter of an hour, for which it is drawn too tall', 540, 555, [565, 570], 570],
    ['keeps an end after midnight under a shiver', 1320, 1560, [1430, 1427], 1560],
    ['keeps it below its edge', 1320, 1560, [1430, 1440], 1560],
    ['keeps it when the pointer comes back', 1320, 1560, [1434, 1380, 1436], 1560],
    ['ends before midnight where the pointer is', 1320, 1560, [1434, 1381], 1380],
  ])('a block whose lower edge is dragged %s', (_, from, to, [press = 0, ...path], end) => {
    const block = { ...item('09:00', '10:00'), start: atMinutes(day, from), end: atMinutes(day, to) }
    const onScreen = (minute: number) => ({ x: 0, y: minute * pixelsPerMinute })
    // The first minute is the press and the others are replayed as moves. In 613, 590, 613 the end
    // goes from 620 to 585 and then to 615: once moved, the gesture no longer returns to the odd
    // end.
    const dragged = path.reduce(
      (gesture, minute) => followPointer(gesture, { dayIdx: 0, minute }, onScreen(minute)),
      startResize(block as CalendarItem, 0, onScreen(press)),
    )
    expect(dragged.endMin).toBe(end)
  })

  test('what finds no column stands behind one block', () => {
    // The first three overlap and form one cluster; the block at noon stands alone.
    const items = [
      item('09:00', '10:00'),
      item('09:10', '10:00'),
      item('09:20', '09:25'),
      item('12:00', '13:00'),
    ]
    // A width of 300 has room for six columns, 100 for two and 44 for one, which is the least.
    // With two, the last column goes to the "+2"; with one, all three blocks stand behind "+3".
    expect(layoutDay(items, day, 300).map(({ cols }) => cols)).toEqual([3, 3, 3, 1])
    expect(layoutDay(items, day, 100)).toMatchObject([
      { title: '09:00', col: 0, cols: 2 },
      { kind: 'more', title: '+2', col: 1, cols: 2, start: at('09:10'), end: at('10:00') },
      { title: '12:00', cols: 1 },
    ])
    expect(layoutDay(items, day, 44)).toMatchObject([{ title: '+3', cols: 1 }, { title: '12:00' }])
  })
})
