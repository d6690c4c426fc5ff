import { expect, test } from 'vitest'
import { fromCloud, goalToItem, itemToGoal, toCloud, tombstone } from './sharedGoalRows.ts'

const ME = 'ada'
const step = { id: 's', goal_id: 'g', shared_id: 'g', title: '', task_id: 't', updated_at: 'never' }

test.each([
  // Done by me, assigned to me; done by a friend, assigned to nobody; open with an old name on it.
  [
    { done: 1, done_by: null, assignee_id: null },
    { done: 1, done_by: ME, assignee_id: ME },
  ],
  [
    { done: '1', done_by: 'bo', assignee_id: '' },
    { done: 1, done_by: 'bo', assignee_id: null },
  ],
  [
    { done: '0', done_by: 'bo', assignee_id: 'bo' },
    { done: 0, done_by: null, assignee_id: 'bo' },
  ],
])('the people of a step %j are those of the backend', (local, cloud) => {
  const sent = toCloud('goal_steps', { ...step, ...local }, ME)
  expect(sent).toMatchObject({ ...cloud, title: 'Step', item_id: 'g' })
  expect(sent).not.toHaveProperty('task_id')
  expect(sent?.['updated_at']).toMatch(/^\d{4}-.*Z$/)
  const back = fromCloud('goal_steps', { ...sent }, ME)
  const done = cloud.done === 1
  expect(back).toMatchObject({
    done: cloud.done,
    done_by: done ? local.done_by : null,
    assignee_id: local.assignee_id,
  })
  expect(back).not.toHaveProperty('task_id')
})

test('a goal keeps its picture at home and its texts within bounds', () => {
  const goal = { id: 'g', title: 'x'.repeat(250), why: `${'y'.repeat(599)}🌱`, description: null }
  expect(goalToItem({ ...goal, cover: 'data:image/png;base64,AA' })).toMatchObject({
    title: 'x'.repeat(200),
    data: { why: 'y'.repeat(599) },
  })
  expect(goalToItem({ ...goal, cover: `preset:${'a'.repeat(41)}` })['data']).not.toHaveProperty('cover')
  expect(goalToItem({ ...goal, cover: 'preset:lake_2' })['data']).toMatchObject({ cover: 'preset:lake_2' })
})

test('an item of a friend, however odd, becomes a goal that can be stored', () => {
  const odd = {
    id: 'g',
    title: { evil: 1 },
    data: { why: ['a'], status: '', cover: 'https://x' },
    updated_at: 7,
  }
  expect(itemToGoal(odd)).toMatchObject({ title: '', why: '', status: 'active', emoji: '🎯', color: 'blue' })
  expect(itemToGoal(odd)).not.toHaveProperty('cover')
  expect(itemToGoal({ id: 'g', title: 'Run', data: 'x' })).toMatchObject({ title: 'Run', description: '' })
  const values = Object.values(
    fromCloud('goal_steps', { id: 's', item_id: {}, order_index: [], done: 2 }, ME)!,
  )
  expect(values.filter((value) => typeof value === 'object' && value !== null)).toEqual([])
})

test.each([
  ['2026-03-01T12:00:00.000Z', true],
  ['2026-03-01', true],
  ['2026-03-01 12:00:00', true],
  ['0001-01-01T12:00:00.000Z', false],
  ['9999-12-31T12:00:00.000Z', false],
  ['+275760-09-13T00:00:00.000Z', false],
  ['2026-13-45', false],
  ['2026-01-01 (and a long story)', false],
  [8.64e15, false],
])("a partner's date %j is taken: %s", (date, isTaken) => {
  const dates = (...columns: string[]) => Object.fromEntries(columns.map((column) => [column, date]))
  const taken = (given: object) =>
    Object.fromEntries(Object.keys(given).map((key) => [key, isTaken ? date : null]))
  const ofGoal = dates('start_date', 'deadline', 'achieved_at')
  const ofPhase = dates('start_date', 'deadline', 'created_at')
  const ofStep = dates('done_at', 'due_at', 'created_at')
  expect(itemToGoal({ data: ofGoal })).toMatchObject(taken(ofGoal))
  expect(fromCloud('goal_phases', ofPhase, ME)).toMatchObject(taken(ofPhase))
  expect(fromCloud('goal_steps', { ...ofStep, done: 1 }, ME)).toMatchObject(taken(ofStep))
  const synced_at = '2026-04-01T08:00:00.000Z'
  expect(
    fromCloud('goal_activity', { created_at: date, payload: { deadline: date }, synced_at }, ME),
  ).toMatchObject({
    created_at: isTaken ? date : synced_at,
    payload: JSON.stringify(isTaken ? { deadline: date } : {}),
  })
})

test("of a partner's line of the logbook only texts come down", () => {
  const deep: unknown = JSON.parse('['.repeat(8000) + ']'.repeat(8000))
  const payload = { title: 'Boots', text: { evil: 1 }, note: ['a'], deep }
  for (const given of [payload, '{"title":"Boots","text":{}}'])
    expect(fromCloud('goal_activity', { payload: given }, ME)).toMatchObject({ payload: '{"title":"Boots"}' })
})

test("a partner's texts and numbers are no larger than mine could be", () => {
  const huge = { title: 'x'.repeat(16_000), order_index: 9e18, estimate_minutes: -5 }
  // The next step takes the place after it, which the backend must still be able to store.
  expect(fromCloud('goal_steps', huge, ME)).toMatchObject({
    title: 'x'.repeat(200),
    order_index: 1_000_000,
    estimate_minutes: 0,
  })
  expect(itemToGoal({ data: { why: huge.title } })['why']).toHaveLength(600)
})

test.each([['[1]'], ['no json'], [null], ['7'], [JSON.stringify({ text: 'x'.repeat(1800) })]])(
  'the payload %.20j goes up empty',
  (payload) => {
    expect(toCloud('goal_activity', { id: 'a', payload }, ME)).toMatchObject({ payload: {}, type: 'note' })
  },
)

test('a line of the logbook comes down with its actor and the time it was stored', () => {
  const line = { id: 'a', item_id: 'g', actor_id: ME, type: 'note', payload: { text: 'Hi' } }
  expect(fromCloud('goal_activity', { ...line, synced_at: '2026-03-01T10:00:00+02:00' }, ME)).toMatchObject({
    actor_id: null,
    payload: '{"text":"Hi"}',
    created_at: '2026-03-01T08:00:00.000Z',
    updated_at: '2026-03-01T08:00:00.000Z',
  })
  expect(fromCloud('goal_activity', line, ME)).not.toHaveProperty('updated_at')
  expect(tombstone({ id: 'a', deleted_at: '2026-03-01' })).toEqual({
    id: 'a',
    at: '2026-03-01T00:00:00.000Z',
  })
})
