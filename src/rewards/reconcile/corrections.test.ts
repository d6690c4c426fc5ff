import { expect, test } from 'vitest'
import { earningSources, type LedgerRow } from '../ledger/ledgerEntry.ts'
import { overDailyCap } from './corrections.ts'

test('what another PC has paid a second time, and not cancelled yet, takes nothing from the day', () => {
  const row = (device_id: string, task: string, hour: number, coins: number): LedgerRow => ({
    id: device_id + task,
    seq: hour,
    day: '2026-03-11',
    source: 'task',
    source_id: task,
    coins,
    xp: 0,
    created_at: `2026-03-11T${hour}:00:00.000Z`,
    device_id,
  })
  const work = { task: new Set(['print', 'frame', 'post']), habit: new Set<string>() }
  const takenFromMe = (...rows: readonly LedgerRow[]) =>
    overDailyCap(rows, 'mine', 60, earningSources, work).map(({ row: { source_id }, coins }) => [
      source_id,
      coins,
    ])

  const day = [row('mine', 'print', 10, 40), row('other', 'print', 11, 40), row('mine', 'frame', 12, 20)]
  expect(takenFromMe(...day)).toEqual([])
  expect(takenFromMe(...day, row('mine', 'post', 13, 5))).toEqual([['post', 5]])
})
