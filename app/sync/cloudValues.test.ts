import { expect, test } from 'vitest'
import { openStore } from '../database/testStore.ts'
import { SYNC_TABLES } from '../database/tables.ts'
import { BIGINT, DOUBLE, rowFromCloud, rowToCloud, valueToCloud } from './cloudValues.ts'
import { keyText, syncedTables } from './syncedTables.ts'

test.each([
  ['tasks', 'priority', 3.6, 4],
  ['tasks', 'priority', -2.5, -2],
  ['tasks', 'priority', ' 12 ', 12],
  ['tasks', 'priority', '  ', null],
  ['tasks', 'priority', '12abc', null],
  ['tasks', 'priority', true, 1],
  ['tasks', 'priority', Number.NaN, null],
  ['article_state', 'progress', 0.25, 0.25],
  ['article_state', 'progress', '0.5', 0.5],
  ['article_state', 'progress', ' ', 0],
  ['article_state', 'progress', Infinity, null],
  ['tasks', 'title', 42, 42],
  ['tasks', 'title', Infinity, null],
  ['tasks', 'title', new Uint8Array(2), null],
  ['tasks', 'title', 'a\0b \u{1F600} \uD83D!\uDE00', 'ab \u{1F600} !'],
  ['tasks', 'title', undefined, null],
])('%s.%s: %j goes up as %j', (table, column, value, sent) => {
  expect(valueToCloud(table, column, value)).toBe(sent)
})

test('the numbers of every local table are numbers in the cloud', async () => {
  const store = await openStore()
  for (const { name } of SYNC_TABLES) {
    const ofType = (type: string) =>
      store
        ._all<{ name: string }>('SELECT name FROM pragma_table_info(?) WHERE type = ?', [name, type])
        .map((column) => column.name)
    expect([name, new Set(BIGINT[name])]).toEqual([name, new Set(ofType('INTEGER'))])
    expect([name, DOUBLE[name] ?? []]).toEqual([name, ofType('REAL')])
  }
})

test('what belongs to this PC stays here, and every value from the cloud can be stored', () => {
  expect(rowToCloud('goal_steps', { id: 's', shared_id: 'g', done_by: 'u', done: '1' })).toEqual({
    id: 's',
    done: 1,
  })
  expect(rowToCloud('article_state', { article_id: '12' })).toEqual({ article_id: 12 })
  expect(rowFromCloud({ id: 'a', on: true, list: [1], none: undefined })).toEqual({
    id: 'a',
    on: 1,
    list: '[1]',
    none: null,
  })
})

test('the diary takes part once its key is here, its PIN unless it is held back', () => {
  const left = (diaryReady: boolean, vaultHold = false) => {
    const names = syncedTables({ diaryReady, vaultHold }).map(({ name }) => name)
    return SYNC_TABLES.map(({ name }) => name).filter((name) => !names.includes(name))
  }
  expect(left(false)).toEqual(['stickers', 'diary_vault', 'diary_entries'])
  expect(left(true)).toEqual([])
  expect(left(true, true)).toEqual(['diary_vault'])
  expect(left(false)).toHaveLength(SYNC_TABLES.length - syncedTables().length)
})

test('a key reads the same whatever the order of its columns', () => {
  expect(keyText('note_labels', { label_id: 'l', note_id: 'n', more: 1 })).toBe(
    '{"note_id":"n","label_id":"l"}',
  )
})
