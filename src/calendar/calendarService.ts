import { subDays } from 'date-fns'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import type { GoalStep } from '@/goals/goal.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { restoreService, type CapturedRows } from '@/store/restoreService.ts'
import { deleteStatement, insertRow, refuseGone, updateStatement } from '@/platform/writeRows.ts'
import type { TaskCompletion } from '@/tasks/task.ts'

/** A row of `events`. Times are ISO texts in UTC, days are local day keys. */
export type CalendarEvent = {
  readonly id: string
  readonly title: string
  readonly start_at: string
  /** Null: an hour. */
  readonly end_at: string | null
  readonly all_day: number | null
  readonly place: string | null
  readonly color: string | null
  /** One of `Repeat`; another text repeats nothing. */
  readonly repeat: string | null
  /** Day keys of skipped occurrences, joined by commas. */
  readonly exdates: string | null
  /** The last day of the series, that day included. */
  readonly repeat_until: string | null
  readonly notes: string | null
  readonly created_at: string | null
  readonly updated_at: string | null
}

export type EventFields = Partial<Omit<CalendarEvent, 'id' | 'created_at' | 'updated_at' | 'all_day'>> & {
  readonly all_day?: number | boolean | null
}
export type NewEvent = Omit<EventFields, 'exdates' | 'repeat_until'> & {
  readonly title: string
  readonly start_at: string
}

/** Time the user protects from planning: a row of `rest_blocks`. */
export type RestBlock = {
  readonly id: string
  readonly start_at: string
  readonly end_at: string
  readonly all_day: number | null
  readonly label: string | null
  readonly created_at: string | null
}
export type NewRestBlock = {
  readonly start_at: string
  readonly end_at: string
  readonly all_day?: boolean
  readonly label?: string
}

export type FocusSessionRow = {
  readonly id: string
  readonly task_id: string | null
  /** Null also when the task has since been deleted. */
  readonly task_title: string | null
  readonly start_at: string | null
  readonly end_at: string | null
  readonly duration_minutes: number | null
  readonly interrupted: number | null
  readonly type: string | null
}

/** A goal's step that can still be planned, with what the calendar says of its goal. */
export type OpenStep = GoalStep & {
  readonly goal_title: string
  readonly goal_emoji: string | null
  readonly goal_color: string | null
  readonly phase_title: string | null
}

const eventColumns = [
  'title',
  'start_at',
  'end_at',
  'all_day',
  'place',
  'color',
  'repeat',
  'exdates',
  'repeat_until',
  'notes',
] as const satisfies readonly (keyof EventFields)[]

const isoNow = () => new Date().toISOString()
export const exdateList = (exdates: string | null | undefined): string[] =>
  (exdates ?? '').split(',').filter((key) => key !== '')

/** As `createEvent` writes it. */
export function newEventRow(fields: NewEvent, id: string) {
  const now = isoNow()
  return {
    id,
    title: fields.title,
    start_at: fields.start_at,
    end_at: fields.end_at || null,
    all_day: fields.all_day ? 1 : 0,
    place: fields.place || null,
    color: fields.color || 'violet',
    repeat: fields.repeat || null,
    exdates: null,
    notes: fields.notes || null,
    created_at: now,
    updated_at: now,
  }
}

/** As `addRest` writes it. */
export const newRestRow = (
  { start_at, end_at, all_day = false, label = 'Rest' }: NewRestBlock,
  id: string,
) => ({ id, start_at, end_at, all_day: all_day ? 1 : 0, label, created_at: isoNow() })

/** Events, rest blocks, and the rows of other features that the calendar shows. Nothing is caught. */
export const dayBefore = (day: string): string => dayKey(subDays(dayOfKey(day)!, 1))

export const calendarService = {
  getEvents: (): Promise<CalendarEvent[]> =>
    runQuery<CalendarEvent>('SELECT * FROM events ORDER BY start_at ASC'),

  async createEvent(fields: NewEvent, id = newId()): Promise<string> {
    await insertRow('events', newEventRow(fields, id))
    return id
  },

  /** Fields that are no column of an event are left out. Rejects when the event is no longer there. */
  async updateEvent(id: string, fields: EventFields): Promise<void> {
    if (!eventColumns.some((column) => fields[column] !== undefined)) return
    const { all_day, ...others } = fields
    await runTogether([
      refuseGone('events', id),
      updateStatement('events', eventColumns, id, {
        ...others,
        ...(all_day === undefined ? {} : { all_day: all_day ? 1 : 0 }),
      }),
    ])
  },

  async deleteEvent(id: string): Promise<void> {
    await runQuery('DELETE FROM events WHERE id = ?', [id])
  },

  captureEvent: (id: string): Promise<CapturedRows> =>
    restoreService.captureRows([['events', 'id = ?', [id]]]),

  captureRest: (ids: readonly string[]): Promise<CapturedRows> =>
    restoreService.captureRows(ids.map((id) => ['rest_blocks', 'id = ?', [id]])),

  restoreCaptured: (captured: CapturedRows): Promise<void> => restoreService.restoreRows(captured),

  /** Ends a series on the day before `day`, and says which day that is. */
  async endSeriesBefore(event: Pick<CalendarEvent, 'id'>, day: string): Promise<string> {
    const last = dayBefore(day)
    await calendarService.updateEvent(event.id, { repeat_until: last })
    return last
  },

  /**
   * Takes one day out of a series. The row's own list counts, as the caller's copy may miss an earlier skip, and one
   * statement changes it, so that two skips at once are both kept.
   */
  async skipOccurrence(event: Pick<CalendarEvent, 'id'>, day: string): Promise<void> {
    await runQuery(
      `UPDATE events SET exdates = ltrim(COALESCE(exdates, '') || ',' || ?, ',')
        WHERE id = ? AND instr(COALESCE(exdates, ''), ?) = 0`,
      [day, event.id, day],
    )
  },

  /** Gives a skipped day back to its series; other skipped days stay skipped. */
  async unskipOccurrence(event: Pick<CalendarEvent, 'id'>, day: string): Promise<void> {
    await runQuery(
      `UPDATE events SET exdates = NULLIF(trim(replace(',' || exdates || ',', ',' || ? || ',', ','), ','), '')
        WHERE id = ?`,
      [day, event.id],
    )
  },

  getRest: (): Promise<RestBlock[]> => runQuery<RestBlock>('SELECT * FROM rest_blocks ORDER BY start_at ASC'),

  addRest: (fields: NewRestBlock, id = newId()): Promise<void> =>
    insertRow('rest_blocks', newRestRow(fields, id)),

  /** All of them or none. */
  deleteRest: (...ids: readonly string[]): Promise<void> =>
    runTogether(ids.map((id) => deleteStatement('rest_blocks', 'id', id))),

  /** Sessions that start from `from` up to, but not at, `to`. */
  getFocusSessions: (from: string, to: string): Promise<FocusSessionRow[]> =>
    runQuery<FocusSessionRow>(
      `SELECT s.*, t.title AS task_title FROM pomodoro_sessions s LEFT JOIN tasks t ON t.id = s.task_id
        WHERE s.type = 'focus' AND s.start_at >= ? AND s.start_at < ? ORDER BY s.start_at ASC`,
      [from, to],
    ),

  getCompletionsBetween: (from: string, to: string): Promise<TaskCompletion[]> =>
    runQuery<TaskCompletion>('SELECT * FROM task_completions WHERE completed_at >= ? AND completed_at < ?', [
      from,
      to,
    ]),
}
