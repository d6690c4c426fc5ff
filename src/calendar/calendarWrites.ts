import { newId } from '@/platform/index.ts'
import type { CapturedRows } from '@/platform/restoreService.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import type { TaskFields } from '@/tasks/task.ts'
import { succeeded, type CalendarDesk } from './calendarDesk.ts'
import {
  calendarService,
  newEventRow,
  newRestRow,
  type CalendarEvent,
  type NewEvent,
  type NewRestBlock,
} from './calendarService.ts'
import { changedEvent, without, withRows, type CalendarDraft, type CalendarStore } from './calendarStore.ts'

/** Every write shows at once and answers whether it reached the disk. What fails is put back and told. */

type Write = Parameters<CalendarStore['change']>[1]
type Retry = (() => void) | undefined

const notSaved = 'Could not save that to your calendar. Nothing was changed.'

async function write(desk: CalendarDesk, draft: CalendarDraft, work: Write, onRetry?: Retry): Promise<void> {
  try {
    await desk.calendar.change(draft, work)
  } catch (error) {
    desk.showToast(notSaved, 'error', onRetry && { action: { label: 'Open again', onClick: onRetry } })
    throw error
  }
}

/** The id is there before the row is: what was just added can be changed at once. */
export function addEvent(desk: CalendarDesk, fields: NewEvent, onRetry?: Retry): Promise<boolean> {
  const id = newId()
  const event = { ...newEventRow(fields, id), repeat_until: null }
  const adding = write(
    desk,
    withRows({ events: [event] }),
    () => calendarService.createEvent(fields, id),
    onRetry,
  )
  return succeeded(adding)
}

export function addRest(desk: CalendarDesk, fields: NewRestBlock, onRetry?: Retry): Promise<boolean> {
  const id = newId()
  const rest = [newRestRow(fields, id)]
  return succeeded(write(desk, withRows({ rest }), () => calendarService.addRest(fields, id), onRetry))
}

type Step = readonly [draft: CalendarDraft, work: Write]
type Told = {
  /** Offers Undo in a toast; Ctrl+Z takes the change back in any case. */
  readonly message?: string
  readonly onRetry?: Retry
}

/** `back` is asked once the change is written. */
export const changeCalendar = (
  desk: CalendarDesk,
  [draft, work]: Step,
  back: () => Step,
  { message, onRetry }: Told = {},
): Promise<boolean> =>
  succeeded(
    changeWithUndo({
      message,
      takeBacks: desk.takeBacks,
      change: () => write(desk, draft, work, onRetry),
      restore: () => desk.calendar.change(...back()),
    }),
  )

export function updateEvent(
  desk: CalendarDesk,
  event: CalendarEvent,
  fields: Partial<CalendarEvent>,
  told?: Told,
): Promise<boolean> {
  const set = (values: Partial<CalendarEvent>): Step => [
    changedEvent(event.id, () => values),
    () => calendarService.updateEvent(event.id, values),
  ]
  const [draft, update] = set(fields)
  let before: Partial<CalendarEvent> = {}
  const work: Write = (saved) => {
    const row = saved.events.find(({ id }) => id === event.id) ?? event
    const columns = Object.keys(fields) as (keyof CalendarEvent)[]
    before = Object.fromEntries(columns.map((column) => [column, row[column]]))
    return update(saved)
  }
  return changeCalendar(desk, [draft, work], () => set(before), told)
}

/** Removes events or rest blocks. */
export function removeRows(
  desk: CalendarDesk,
  ids: readonly string[],
  capture: () => Promise<CapturedRows>,
  remove: () => Promise<void>,
  message: string,
): Promise<boolean> {
  let captured: CapturedRows = []
  let back = without()
  const work: Write = async ({ events, rest }) => {
    const isRemoved = ({ id }: { readonly id: string }) => ids.includes(id)
    back = withRows({ events: events.filter(isRemoved), rest: rest.filter(isRemoved) })
    captured = await capture()
    await remove()
  }
  const restore = () => calendarService.restoreCaptured(captured)
  return changeCalendar(desk, [without(...ids), work], () => [back, restore], { message })
}

/** The store of the tasks tells its failures itself. */
export const updateTask = (
  desk: CalendarDesk,
  id: string,
  fields: TaskFields,
  before: TaskFields,
  message?: string,
): Promise<boolean> =>
  succeeded(
    changeWithUndo({
      message,
      type: 'success',
      takeBacks: desk.takeBacks,
      change: () => desk.updateTask(id, fields),
      restore: () => desk.updateTask(id, before),
    }),
  )
