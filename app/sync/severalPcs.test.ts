/*
 * Plays random games with two or three PCs on one account: they edit, sync, crash, wipe and import
 * backups while requests fail around them. `noting` and `sync` write every version of a row into
 * `versions`. Then the storm ends, a fresh PC joins, and all sync in turn until nothing moves. At
 * last the PCs must hold the same rows, and outside the ledger each text must belong to one of the
 * row's newest versions. Chance comes from `choices(seed)`, so a failed game can be played again
 * by its number.
 */
import { expect, test } from 'vitest'
import type { Row } from '@bridge/appBridge.ts'
import { newAccount } from '../../tests/cloud.ts'
import type { ExportedTables } from '../database/backup.ts'
import { CycleEnded } from './engine.ts'
import { SyncError } from './SyncError.ts'
import { keyText } from './syncedTables.ts'
import { createMemoryStorage } from './diary/keyStorage.ts'
import { openPc, type TestPc } from './testPc.ts'
import type { SyncCloud } from './transport.ts'

/** `PELLMORA_SEEDS=1-300` plays many more games than the few that run each time. */
const [first = 1, last = first] = (process.env.PELLMORA_SEEDS ?? '1-3').split('-').map(Number)
/**
 * '1-3' gives the seeds 1, 2 and 3; a lone '7' plays only game 7, because `last` falls back to
 * `first`.
 */
const seeds = Array.from({ length: last - first + 1 }, (_, at) => first + at)

/** The same choices for the same seed. */
function choices(seed: number) {
  let state = Math.imul(seed, 0x9e3779b1)
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    // `>>> 0` makes the bits unsigned, so the quotient runs from 0 to just under 1. `below(4)`
    // therefore gives 0 to 3, and `of` stays inside its list.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  const below = (count: number) => Math.floor(next() * count)
  return {
    below,
    chance: (share: number) => next() < share,
    of: <T>(items: readonly T[]): T => items[below(items.length)]!,
  }
}

/** `text` is the column that changes. */
type Table = { readonly name: string; readonly key: string; readonly text: string; readonly more?: Row }
/**
 * Kept out of `editedTables`, so `edit` never changes or deletes a payment; `earn` only adds them.
 */
const LEDGER: Table = { name: 'reward_ledger', key: 'id', text: 'note' }
const editedTables: readonly Table[] = [
  { name: 'labels', key: 'id', text: 'name' },
  { name: 'tasks', key: 'id', text: 'title', more: { created_at: '2026' } },
  { name: 'app_meta', key: 'key', text: 'value' },
  { name: 'diary_entries', key: 'id', text: 'content' },
]
const tables = [...editedTables, LEDGER]

type Version = { readonly stamp: string; readonly text: unknown }

/** The pages stamp some changes themselves, later than what they replace. */
const TOUCHED = `updated_at = max(?, ifnull(strftime('%Y-%m-%dT%H:%M:%fZ', updated_at, '+0.001 seconds'), ''))`

/** Several PCs of one account, their user, and everything that can go wrong between them and the cloud. */
async function play(seed: number): Promise<void> {
  const { below, chance, of } = choices(seed)
  const { client, userId } = await newAccount()
  // One storage for all PCs, filled beforehand, so that they share the diary key from the start.
  const key = createMemoryStorage({ userId, key: Buffer.alloc(32, 7).toString('base64'), salt: 'salt' })
  const pcs: TestPc[] = []
  // PCs in the middle of a cycle. `meanwhile` may start another PC's sync inside a request, and
  // without this set A could call B and B call A again.
  const busy = new Set<TestPc>()
  /** Every change that was ever made to a row; a deleted one has no text. */
  const versions = new Map<string, Version[]>()
  const backups: ExportedTables[] = []
  // The game's own clock, which moves only in `noting`; each PC adds its own error to it.
  let time = Date.parse('2026-03-01T08:00:00.000Z')
  let words = 0
  let isStormy = true

  const textsOf = (pc: TestPc, table: Table) =>
    new Map(
      pc
        .rows(table.name)
        .map((row): [unknown, Version] => [
          row[table.key],
          { stamp: String(row['updated_at']), text: row[table.text] },
        ]),
    )

  const note = (table: Table, id: unknown, version: Version) => {
    const name = `${table.name} ${String(id)}`
    versions.set(name, [...(versions.get(name) ?? []), version])
  }
  /** What a PC without an account has replaced or removed by its first sign-in never was. */
  const hasAccount = (pc: TestPc) => pc.store.getSyncState('user_id') !== null

  // Finds out what a change did by comparing stamps before and after, so imports and triggers are
  // noted as well as plain edits.
  function noting(pc: TestPc, change: () => void): void {
    time += 1 + below(40)
    const before = tables.map((table) => textsOf(pc, table))
    change()
    if (!hasAccount(pc)) return
    const pending = pc.store.changes.pendingMap()
    for (const [at, table] of tables.entries()) {
      const after = textsOf(pc, table)
      for (const [id, row] of after) if (before[at]?.get(id)?.stamp !== row.stamp) note(table, id, row)
      for (const [id] of before[at] ?? []) {
        if (after.has(id)) continue
        // A deleted row has no stamp left to read, so the one in the outbox counts. Its key there
        // looks like `labels|{"id":"a"}`.
        const deleted = pending.get(`${table.name}|${keyText(table.name, { [table.key]: id })}`)
        note(table, id, { stamp: deleted!.at, text: null })
      }
    }
  }

  function edit(pc: TestPc): void {
    const { store } = pc
    const { name, key: keyColumn, text, more = {} } = of(editedTables)
    // With only four ids the PCs keep meeting on the same rows.
    const id = of(['a', 'b', 'c', 'd'])
    // The counter makes each word unique, so a text found at the end points to one change.
    const word = `pc${pcs.indexOf(pc)} ${(words += 1)}`
    noting(pc, () => {
      // Of 20 numbers, 0 to 2 delete one row, 3 empties the table and 4 earns. The other 15 insert
      // the row or, if it is there, change it: half of the time the triggers stamp it, otherwise
      // the statement does.
      const kind = below(20)
      if (kind < 3) store._run(`DELETE FROM ${name} WHERE ${keyColumn} = ?`, [id])
      else if (kind === 3) store._run(`DELETE FROM ${name}`)
      else if (kind === 4) earn(pc, word)
      else if (!store.changes.getRow(name, { [keyColumn]: id }))
        store._insertRow(name, { [keyColumn]: id, [text]: word, ...more })
      else if (chance(0.5)) store._run(`UPDATE ${name} SET ${text} = ? WHERE ${keyColumn} = ?`, [word, id])
      else
        store._run(`UPDATE ${name} SET ${text} = ?, ${TOUCHED} WHERE ${keyColumn} = ?`, [
          word,
          store._isoNow(),
          id,
        ])
    })
  }

  function earn({ store }: TestPc, note: string): void {
    // `max` over no rows still yields one row, holding null, so a device's first payment gets seq
    // 1, and the one after 3 gets 4.
    const device = store.getSyncState('device_id')
    store._run(
      `INSERT INTO reward_ledger (id, seq, day, source, source_id, note, created_at)
       SELECT ?, ifnull(max(seq), 0) + 1, 'day', 'task', ?, ?, 'now' FROM reward_ledger WHERE device_id = ?`,
      [`${device}${words}`, note, note, device],
    )
  }

  async function sync(pc: TestPc): Promise<number> {
    if (busy.has(pc)) return 0
    busy.add(pc)
    // `noting` skips a PC without an account, so what it holds just before its first cycle is
    // noted here.
    if (!hasAccount(pc))
      for (const table of tables) for (const [id, row] of textsOf(pc, table)) note(table, id, row)
    try {
      const result = await pc.engine.cycle()
      expect(result).toMatchObject({ status: 'ok', refusal: null })
      return result.status === 'ok' ? result.pushed + result.applied.length : 0
    } catch (error) {
      // In the storm an ended cycle or a sync error is part of the game and counts as movement;
      // anything else, or any error in the calm, fails the test.
      if (!isStormy || !(error instanceof CycleEnded || error instanceof SyncError)) throw error
      return 1
    } finally {
      // After a crash the store is opened again before `busy` lets the next cycle in.
      if (!pc.store.db) await pc.start()
      busy.delete(pc)
    }
  }

  /** What happens while a request is on its way. */
  async function meanwhile(pc: TestPc, store: unknown): Promise<void> {
    // A crash has ended the cycle that asks.
    if (!isStormy || pc.store !== store || !pc.store.db) return
    // The four draws are independent, so one request can meet several mishaps.
    const other = of(pcs)
    if (chance(0.15)) edit(pc)
    if (chance(0.05) && other !== pc) await sync(other)
    if (chance(0.02)) pc.crash()
    if (chance(0.04)) throw new SyncError('offline')
  }

  const through = (at: number, cloud: SyncCloud): SyncCloud => {
    // Trouble strikes on both sides of the work: an error before it means that the cloud never
    // heard the request, one after it that the cloud did the work but the PC got no answer.
    const call = async <T>(work: () => Promise<T>): Promise<T> => {
      const pc = pcs[at]!
      const { store } = pc
      await meanwhile(pc, store)
      const answer = await work()
      await meanwhile(pc, store)
      return answer
    }
    return {
      pull: (...args) => call(() => cloud.pull(...args)),
      push: (...args) => call(() => cloud.push(...args)),
      del: (...args) => call(() => cloud.del(...args)),
      pushSettings: (...args) => call(() => cloud.pushSettings(...args)),
      purge: (...args) => call(() => cloud.purge(...args)),
    }
  }
  const buy = async (clockAhead: number): Promise<TestPc> => {
    // The number is taken before the PC exists, and `through` looks it up only at a request.
    // Purchases must be awaited one by one, or two PCs would share a number.
    const at = pcs.length
    const pc = await openPc({
      client,
      userId,
      storage: key,
      now: () => time + clockAhead,
      weather: (cloud) => through(at, cloud),
    })
    pcs.push(pc)
    return pc
  }

  // Two clocks in five are right; the others run 0.7 seconds ahead, an hour behind or a day ahead.
  for (let count = 2 + below(2); count > 0; count--) await buy(of([0, 0, 700, -3_600_000, 86_400_000]))
  for (let step = 0; step < 70; step++) {
    const pc = of(pcs)
    // A wipe (95) needs a PC with nothing left to send, since unsent changes would be lost while
    // `versions` still expects them. Where that does not hold, 95 falls through to a backup.
    const kind = below(100)
    if (kind < 60) edit(pc)
    else if (kind < 92) await sync(pc)
    else if (kind < 95) pc.engine.stop()
    else if (kind < 96 && !pc.engine.owesUpload() && pc.engine.pending() === 0) pc.engine.stop({ wipe: true })
    else if (kind < 98) backups.push(await pc.store.exportAll())
    else if (backups.length > 0) noting(pc, () => void pc.store.importAll(of(backups)))
  }

  isStormy = false
  await buy(0)
  let moved = 1
  // Ends after a full round in which no PC moved anything. Rounds 0 to 7 may run; needing another
  // means that the PCs do not settle.
  for (let round = 0; moved > 0; round++) {
    expect(round).toBeLessThan(8)
    moved = 0
    for (const pc of pcs) moved += await sync(pc)
  }

  for (const { name, key: column, text } of tables) {
    const shown = pcs.map((pc) =>
      pc.rows(name).toSorted((one, other) => String(one[column]).localeCompare(String(other[column]))),
    )
    for (const rows of shown.slice(1)) expect([name, rows]).toEqual([name, shown[0]])
    // Of two payments under one number the newer one stays.
    if (name === LEDGER.name) continue
    const left = new Map(shown[0]?.map((row) => [`${name} ${String(row[column])}`, row[text]]))
    for (const [row, all] of versions) {
      if (!row.startsWith(`${name} `)) continue
      // The stamps share one ISO format, so comparing them as text compares their times. With the
      // newest at .104 seconds, one at .101 may still win, one at .100 may not.
      const newest = all.reduce((stamp, version) => (version.stamp > stamp ? version.stamp : stamp), '')
      // Of changes in the same moment any may win, and the cloud makes the winner a little newer.
      const winners = all.filter(({ stamp }) => Date.parse(newest) - Date.parse(stamp) <= 3)
      // A row that is gone reads as null, which is also the text noted for a deletion.
      expect(
        winners.map((version) => version.text),
        row,
      ).toContain(left.get(row) ?? null)
    }
  }
}

test.each(seeds)('whatever happens, all PCs end with the newest change of every row (game %i)', play, 120_000)
