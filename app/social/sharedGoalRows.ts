import type { SqlValue } from '@bridge/appBridge.ts'
import { cutText } from '@bridge/groveRules.ts'
import { isRecord } from '@bridge/isRecord.ts'
import type { SharedTable } from '../database/tables.ts'
import { soundJson } from '../sync/cloudValues.ts'
import type { PushedList, PushedRow } from './GroveCloud.ts'

/**
 * The rows of a shared goal on their way between the goal tables and the backend. Two things differ between the sides,
 * and only here are they converted. People: on this PC null is me and an empty assignee is nobody; in the backend me is
 * my id and nobody is null. Times: those that decide which change is newer are compared as text, so they share one form.
 */

type Fields = Readonly<Record<string, unknown>>
type SharedRow = { readonly [column: string]: SqlValue }

export const CLOUD_TABLE = {
  goals: 'items',
  goal_phases: 'goal_phases',
  goal_steps: 'goal_steps',
  goal_activity: 'goal_activity',
} as const satisfies Record<SharedTable, PushedList>

const goalDataLengths = {
  description: 1200,
  why: 600,
  emoji: 16,
  color: 20,
  start_date: 40,
  deadline: 40,
  status: 20,
  achieved_at: 40,
} as const
export const GOAL_DATA_KEYS = Object.keys(goalDataLengths) as readonly (keyof typeof goalDataLengths)[]

const PAYLOAD_LENGTH = 1800
const lengths = { title: 200, description: 2000, status: 20, comment: 500, type: 40 } as const

const isMissing = (value: unknown): boolean => value === null || value === undefined || value === ''

export function isoOf<Fallback = null>(value: unknown, fallback = null as Fallback): string | Fallback {
  if (isMissing(value)) return fallback
  const time = new Date(value as string | number)
  return Number.isNaN(time.getTime()) ? fallback : time.toISOString()
}
const isoOrNow = (value: unknown): string => isoOf(value, new Date().toISOString())

export function idIn(id: unknown, me: string, emptyIsNobody = false): string | null {
  if (isMissing(id)) return emptyIsNobody ? '' : null
  return id === me ? null : String(id)
}

export function idOut(id: unknown, me: string, emptyIsNobody = false): string | null {
  if (id === null || id === undefined) return me
  return id === '' && emptyIsNobody ? null : String(id)
}

const orNull = (value: unknown): unknown => (isMissing(value) ? null : value)
const cut = (value: unknown, length: number): string | null =>
  value === null || value === undefined ? null : cutText(String(value), length)
const title = (value: unknown, otherwise: string): string =>
  isMissing(value) ? otherwise : cutText(String(value), lengths.title) || otherwise
const flag = (value: unknown): 0 | 1 => (Number(value) ? 1 : 0)
function wholeOrNone(value: unknown): number | null {
  const number = isMissing(value) ? Number.NaN : Math.round(Number(value))
  return Number.isFinite(number) ? number : null
}

const isPreset = (cover: unknown): cover is string =>
  typeof cover === 'string' && /^preset:[\w-]{1,40}$/.test(cover)

// Up, to the backend.

export function goalData(goal: Fields): Fields {
  const data = GOAL_DATA_KEYS.flatMap((key) => {
    const value = goal[key]
    if (isMissing(value)) return []
    return [[key, typeof value === 'string' ? cutText(value, goalDataLengths[key]) : value] as const]
  })
  const { cover } = goal
  return Object.fromEntries(isPreset(cover) ? [...data, ['cover', cover] as const] : data)
}

export const goalToItem = (goal: Fields): PushedRow => ({
  item_id: goal['id'],
  title: title(goal['title'], 'Goal'),
  data: goalData(goal),
  updated_at: isoOrNow(goal['updated_at']),
})

const itemOf = (row: Fields): unknown => row['shared_id'] || row['goal_id']

const phaseToCloud = (row: Fields): PushedRow => ({
  id: row['id'],
  item_id: itemOf(row),
  title: title(row['title'], 'Milestone'),
  description: cut(row['description'], lengths.description),
  start_date: orNull(row['start_date']),
  deadline: orNull(row['deadline']),
  status: cut(row['status'], lengths.status),
  order_index: wholeOrNone(row['order_index']),
  is_completed: flag(row['is_completed']),
  completion_comment: cut(row['completion_comment'], lengths.comment),
  created_at: orNull(row['created_at']),
  updated_at: isoOrNow(row['updated_at']),
})

const stepToCloud = (row: Fields, me: string): PushedRow => ({
  id: row['id'],
  item_id: itemOf(row),
  phase_id: orNull(row['phase_id']),
  title: title(row['title'], 'Step'),
  done: flag(row['done']),
  done_at: orNull(row['done_at']),
  done_by: flag(row['done']) ? idOut(row['done_by'], me) : null,
  estimate_minutes: wholeOrNone(row['estimate_minutes']),
  due_at: orNull(row['due_at']),
  assignee_id: idOut(row['assignee_id'], me, true),
  order_index: wholeOrNone(row['order_index']),
  created_at: orNull(row['created_at']),
  updated_at: isoOrNow(row['updated_at']),
})

function payloadOf(text: unknown): Fields {
  try {
    const payload: unknown = JSON.parse(String(text))
    return isRecord(payload) && JSON.stringify(payload).length <= PAYLOAD_LENGTH ? payload : {}
  } catch {
    return {}
  }
}

/**
 * The backend notes the caller as the actor, so only my own lines are sent. Those of friends are in the backend already,
 * or they are from an earlier sharing of the goal, and were not written for whoever shares it now.
 */
const activityToCloud = (row: Fields, me: string): PushedRow | null =>
  idOut(row['actor_id'], me) === me
    ? {
        id: row['id'],
        item_id: itemOf(row),
        type: cut(row['type'] || 'note', lengths.type),
        payload: soundJson(payloadOf(row['payload'])),
        created_at: orNull(row['created_at']),
      }
    : null

/** Null for what is not sent. */
export function toCloud(table: string, row: Fields, me: string): PushedRow | null {
  switch (table) {
    case 'goals':
      return goalToItem(row)
    case 'goal_phases':
      return phaseToCloud(row)
    case 'goal_steps':
      return stepToCloud(row, me)
    case 'goal_activity':
      return activityToCloud(row, me)
    default:
      return null
  }
}

// Down, from the backend. Friends have written these rows, so no value is taken for what it should be.

const text = (value: unknown, length = Infinity): string | null =>
  typeof value === 'string' || typeof value === 'number' ? cut(value, length) : null

/** Far above any place or estimate, and far below what the backend can store: my next step takes the place after it. */
const MOST = 1_000_000
const whole = (value: unknown): number =>
  typeof value === 'object' ? 0 : Math.min(Math.max(wholeOrNone(value) ?? 0, 0), MOST)

/** A day or a time from 1970 to 2999: the pages count and draw what lies between it and today. */
const date = (value: unknown): string | null =>
  typeof value === 'string' && /^(?:19[7-9]|2\d\d)\d-\d\d-\d\d[\dTZ :.+-]{0,30}$/.test(value) && isoOf(value)
    ? value
    : null

/** What the logbook shows of a line. */
function lineFields(payload: unknown): Fields {
  const given = (typeof payload === 'string' ? payloadOf(payload) : (payload ?? {})) as Fields
  const fields = [
    ...['title', 'note', 'text'].map((key) => [key, text(given[key], PAYLOAD_LENGTH)] as const),
    ['deadline', date(given['deadline'])] as const,
  ]
  return Object.fromEntries(fields.filter(([, value]) => value !== null))
}

export function itemToGoal(item: Fields): SharedRow {
  const given = item['data']
  const data = (typeof given === 'object' && given !== null ? given : {}) as Fields
  const cover = data['cover']
  const id = text(item['id'])
  const field = (key: keyof typeof goalDataLengths) => text(data[key], goalDataLengths[key])
  return {
    id,
    title: text(item['title'], lengths.title) ?? '',
    description: field('description') ?? '',
    why: field('why') ?? '',
    emoji: field('emoji') || '🎯',
    color: field('color') || 'blue',
    start_date: date(data['start_date']),
    deadline: date(data['deadline']),
    achieved_at: date(data['achieved_at']),
    status: field('status') || 'active',
    created_at: isoOf(item['created_at']),
    updated_at: isoOrNow(item['updated_at']),
    shared_id: id,
    // Without one the cover on this PC stays.
    ...(isPreset(cover) && { cover }),
  }
}

const member = (row: Fields) => {
  const item = text(row['item_id'])
  return { id: text(row['id']), goal_id: item, shared_id: item }
}

const phaseFromCloud = (row: Fields): SharedRow => ({
  ...member(row),
  title: text(row['title'], lengths.title) ?? '',
  description: text(row['description'], lengths.description) ?? '',
  start_date: date(row['start_date']),
  deadline: date(row['deadline']),
  status: text(row['status'], lengths.status) || 'pending',
  order_index: whole(row['order_index']),
  is_completed: flag(row['is_completed']),
  completion_comment: text(row['completion_comment'], lengths.comment),
  created_at: date(row['created_at']),
  updated_at: isoOrNow(row['updated_at']),
})

function stepFromCloud(row: Fields, me: string): SharedRow {
  const done = flag(row['done'])
  return {
    ...member(row),
    phase_id: text(row['phase_id']),
    title: text(row['title'], lengths.title) ?? '',
    done,
    done_at: done ? date(row['done_at']) : null,
    done_by: done ? idIn(text(row['done_by']), me) : null,
    estimate_minutes: whole(row['estimate_minutes']),
    due_at: date(row['due_at']),
    assignee_id: idIn(text(row['assignee_id']), me, true),
    order_index: whole(row['order_index']),
    created_at: date(row['created_at']),
    updated_at: isoOrNow(row['updated_at']),
  }
}

function activityFromCloud(row: Fields, me: string): SharedRow {
  const syncedAt = isoOf(row['synced_at'])
  return {
    ...member(row),
    actor_id: idIn(text(row['actor_id']), me),
    type: text(row['type'], lengths.type) ?? 'note',
    payload: JSON.stringify(lineFields(row['payload'])),
    created_at: date(row['created_at']) || syncedAt || new Date().toISOString(),
    ...(syncedAt && { updated_at: syncedAt }),
  }
}

export function fromCloud(table: string, row: Fields, me: string): SharedRow | null {
  switch (table) {
    case 'goal_phases':
      return phaseFromCloud(row)
    case 'goal_steps':
      return stepFromCloud(row, me)
    case 'goal_activity':
      return activityFromCloud(row, me)
    default:
      return null
  }
}

export const tombstone = (row: Fields): { readonly id: string; readonly at: string } => ({
  id: String(row['id']),
  at: isoOrNow(row['deleted_at']),
})
