import { newId } from '@/platform/index.ts'
import { removeRows, withFields, withRow } from '@/store/drafts.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import type { TaskFields } from '@/tasks/task.ts'
import { succeeds } from '@/store/succeeds.ts'
import type { ToastType } from '@/ui/toasts/toastSink.ts'
import type { CalendarVisit } from './calendarVisit.ts'
import {
  calendarService,
  newEventRow,
  newRestRow,
  type CalendarEvent,
  type NewEvent,
  type NewRestBlock,
  type RestBlock,
} from './calendarService.ts'
import type { CalendarDraft, CalendarRows, CalendarStore } from './calendarStore.ts'

/** Every write shows at once and answers whether it reached the disk. What fails is put back and told. */

type Write = Parameters<CalendarStore['change']>[1]

const notSaved = 'Could not save that to your calendar. Nothing was changed.'

async function write(visit: CalendarVisit, draft: CalendarDraft, work: Write): Promise<void> {
  try {
    await visit.calendar.change(draft, work)
  } catch (error) {
    visit.showToast(notSaved, 'error')
    throw error
  }
}

/** The id is there before the row is: what was just added can be changed at once. */
export function addEvent(visit: CalendarVisit, fields: NewEvent): Promise<boolean> {
  const id = newId()
  const event: CalendarEvent = { ...newEventRow(fields, id), repeat_until: null }
  return succeeds(write(visit, withRow('events', event), () => calendarService.createEvent(fields, id)))
}

export function addRest(visit: CalendarVisit, fields: NewRestBlock): Promise<boolean> {
  const id = newId()
  const block: RestBlock = newRestRow(fields, id)
  return succeeds(write(visit, withRow('rest', block), () => calendarService.addRest(fields, id)))
}

type Step = readonly [draft: CalendarDraft, work: Write]
type Told = {
  /** Offers Undo in a toast; Ctrl+Z takes the change back in any case. */
  readonly message?: string
  readonly type?: ToastType
}

/** `back` is asked once the change is written. */
export const changeCalendar = (
  visit: CalendarVisit,
  [draft, work]: Step,
  back: () => Step,
  { message, type }: Told = {},
): Promise<boolean> =>
  succeeds(
    changeWithUndo({
      message,
      type,
      takeBacks: visit.takeBacks,
      change: () => write(visit, draft, work),
      restore: () => visit.calendar.change(...back()),
    }),
  )

export function updateEvent(
  visit: CalendarVisit,
  event: CalendarEvent,
  fields: Partial<CalendarEvent>,
  told?: Told,
): Promise<boolean> {
  const set = (values: Partial<CalendarEvent>): Step => [
    withFields('events', [event.id], values),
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
  return changeCalendar(visit, [draft, work], () => set(before), told)
}

/** Takes events or rest blocks off the calendar, with Undo. */
export const removeFromCalendar = (
  visit: CalendarVisit,
  removal: Omit<Parameters<typeof removeRows<CalendarRows>>[1], 'takeBacks'>,
): Promise<boolean> =>
  succeeds(
    removeRows<CalendarRows>(
      { change: (draft, work) => write(visit, draft, work), reload: visit.calendar.reload },
      { ...removal, takeBacks: visit.takeBacks },
    ),
  )

/** The store of the tasks tells its failures itself. */
export const updateTask = (
  visit: CalendarVisit,
  id: string,
  fields: TaskFields,
  before: TaskFields,
  message?: string,
): Promise<boolean> =>
  succeeds(
    changeWithUndo({
      message,
      type: 'success',
      takeBacks: visit.takeBacks,
      change: () => visit.updateTask(id, fields),
      restore: () => visit.updateTask(id, before),
    }),
  )
