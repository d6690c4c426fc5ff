/*
 * Plays out random days on two page databases that exchange their changes now and then, and checks
 * that both end with the same ledger and the right coins. In a life the two act, reconcile and
 * exchange by turns, then exchange and reconcile until nothing more is written. What the ledger
 * adds up to for a thing is then held against the one payment that should stand. Calls that take
 * no database work on the one whose use() came last, so use() has to come before them. A shorter
 * test does the same for a purchase.
 */
import { addDays, addMinutes } from 'date-fns'
import { expect, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { seededRandom } from '@/random/seeded.ts'
import { openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'
import { verifyLedgerChain } from './ledger/ledgerCheckService.ts'
import { earningSources, type RewardLedgerEntry } from './ledger/ledgerEntry.ts'
import { openLedgerAppender, readLedger } from './ledger/ledgerService.ts'
import { capTakenBack, correctedKey, dupCoveredIds, ledgerKey } from './ledger/ledgerSums.ts'
import { checkInKeys, finishedTaskKeys } from './reconcile/activity.ts'
import { gatherActivity } from './reconcile/activityService.ts'
import { reconcileRewards } from './reconcile/reconcileService.ts'
import { buyItem } from '@/garden/shop/buyItem.ts'

/** More of them after a change of the rewards: `RANDOM_DAYS=20000`. */
const days = Number(process.env.RANDOM_DAYS) || 60
const daysPerLife = 15
/**
 * 60 days make 4 lives; a remainder rounds up to one more whole life.
 */
const lives = Array.from({ length: Math.ceil(days / daysPerLife) }, (_, index) => index + 1)

/** Both ways, the later change winning, as the cloud does it. */
function exchange(pcs: readonly PageDatabase[]): void {
  // Both lists are taken before anything is applied, so the comparison below sees what each side
  // changed by itself.
  const pending = pcs.map(({ store }) => store.changes.pendingMap())
  for (const [from, changes] of pending.entries()) {
    const [own, other] = [pcs[from]!.store, pcs[1 - from]!.store]
    for (const [key, { tbl, pk, op, at }] of changes) {
      const theirs = pending[1 - from]!.get(key)
      // Of two changes to the same row the later one travels; on equal times that of the first PC
      // does, so just one side gives way.
      if (theirs && (theirs.at > at || (theirs.at === at && from === 1))) continue
      const row = own.changes.getRow(tbl, pk)
      if (op === 'delete') other.changes.applyRemote(tbl, [], [pk])
      else if (row) {
        // A second guard, by the row's own stamp: a newer row on the other side stays even where
        // no pending change speaks for it.
        const known = other.changes.getRow(tbl, pk)
        if (!known || String(known['updated_at']) <= String(row['updated_at']))
          other.changes.applyRemote(tbl, [row])
      }
    }
  }
  for (const [index, changes] of pending.entries())
    pcs[index]!.store.changes.clearOutbox([...changes.values()].flatMap(({ ids }) => ids))
}

/** What each thing should have brought: its one surviving payment, if it still stands. */
function expectedCoins(
  ledger: readonly RewardLedgerEntry[],
  standing: ReadonlySet<string>,
): Map<string, number> {
  // Rows covered by a dup correction drop out, so one payment is left to expect for a thing that
  // both PCs have paid.
  const covered = dupCoveredIds(ledger)
  const taken = capTakenBack(ledger)
  return new Map(
    ledger
      .filter(({ id, source }) => ['task', 'habit', 'focus', 'lucky'].includes(source) && !covered.has(id))
      .map((row) => {
        const key = ledgerKey(row.source, row.source_id)
        const stands = standing.has(key) || row.source === 'focus' || row.source === 'lucky'
        return [key, stands ? row.coins - (taken.get(row.id) ?? 0) : 0]
      }),
  )
}

/** What each thing has brought in truth, every correction counted in. */
function actualCoins(ledger: readonly RewardLedgerEntry[]): Map<string, number> {
  const rows = new Map(ledger.map((row) => [row.id, row]))
  const thingOf = (row: RewardLedgerEntry): string => {
    // A dup or cap row names another ledger row, so the search goes on from there; reverse and
    // restore name the thing itself. A payment of 6 with a reverse of -6 thus adds up to 0 under
    // one key.
    if (row.source === 'dup' || row.source === 'cap') return thingOf(rows.get(correctedKey(row.source_id))!)
    if (row.source === 'reverse' || row.source === 'restore') return correctedKey(row.source_id)
    return ledgerKey(row.source, row.source_id)
  }
  const sums = new Map<string, number>()
  for (const row of ledger) sums.set(thingOf(row), (sums.get(thingOf(row)) ?? 0) + row.coins)
  return sums
}

test(
  'two PCs that work apart and meet again agree, and nothing is paid twice or lost',
  { timeout: 60_000 + days * 1500 },
  async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const found: unknown[] = []
    for (const life of lives) {
      // The number of the life is the seed and stands in the complaints, so the same choices can
      // be drawn again.
      const random = seededRandom(life)
      const pcs = [await openPageDatabase(), await openPageDatabase()]
      for (const { store } of pcs) store.setSyncState('enabled', '1')
      let now = new Date(2026, 4, 3, 9)
      // Counted across both PCs, so that their ids do not clash.
      let made = 0

      const act = async ({ query }: PageDatabase) => {
        const id = `${life}-${(made += 1)}`
        const at = now.toISOString()
        const dice = random()
        if (dice < 0.45) {
          // Now and then a task that the other PC has also finished, or that was undone.
          const task = random() < 0.3 ? `shared-${Math.floor(random() * 6)}` : id
          // Leaves one completion for a task on this PC; finishing it again replaces the earlier
          // one.
          await query('DELETE FROM task_completions WHERE task_id = ?', [task])
          await query(
            'INSERT INTO task_completions (id, task_id, title, priority, was_focus, completed_at) VALUES (?, ?, ?, ?, ?, ?)',
            [id, task, 'Write', random() < 0.5 ? 3 : 1, random() < 0.5 ? 1 : 0, at],
          )
        } else if (dice < 0.6) {
          await query(
            "INSERT INTO pomodoro_sessions (id, start_at, end_at, duration_minutes, interrupted, type) VALUES (?, ?, ?, ?, 0, 'focus')",
            [id, at, at, Math.floor(random() * 70)],
          )
        } else if (dice < 0.8) {
          const habit = `h${Math.floor(random() * 3)}`
          await query('DELETE FROM habit_logs WHERE habit_id = ? AND day = ?', [habit, dayKey(now)])
          await query(
            'INSERT INTO habit_logs (id, habit_id, completed_at, kind, day) VALUES (?, ?, ?, ?, ?)',
            [id, habit, at, random() < 0.3 ? 'more' : 'done', dayKey(now)],
          )
        } else if (dice < 0.95) {
          // Sorted, so that the random number alone decides which row goes.
          const rows = await query<{ task_id: string }>('SELECT task_id FROM task_completions ORDER BY id')
          const chosen = rows[Math.floor(random() * rows.length)]
          if (chosen) await query('DELETE FROM task_completions WHERE task_id = ?', [chosen.task_id])
        } else await query("DELETE FROM habit_logs WHERE habit_id = 'h1'")
      }

      for (let day = 0; day < daysPerLife; day += 1) {
        for (const pc of pcs) {
          pc.use()
          // 0 to 13 deeds on each PC, less than 20 minutes apart: under 8 hours 40 for both, so
          // from a start at 8 or 9 the clock does not run past midnight.
          for (let deeds = Math.floor(random() * 14); deeds > 0; deeds -= 1) {
            now = addMinutes(now, random() * 20)
            await act(pc)
            if (random() < 0.4) await reconcileRewards(now)
          }
          if (random() < 0.3) exchange(pcs)
        }
        now = addDays(now, random() < 0.1 ? 5 : 1)
        now.setHours(8, 0, 0, 0)
      }

      // Starts at 1 to let the loop begin. What one PC writes may call for a correction on the
      // other, hence the rounds; if the eighth still writes, the life is reported as not coming to
      // rest.
      let written = 1
      for (let round = 0; written > 0 && round < 8; round += 1) {
        written = 0
        exchange(pcs)
        for (const pc of pcs) {
          pc.use()
          written += (await reconcileRewards(now)).added.length
        }
      }
      exchange(pcs)
      for (const pc of pcs) {
        pc.use()
        // One more reconcile on settled data must leave nothing to send.
        await reconcileRewards(now)
        const left = [...pc.store.changes.pendingMap().keys()]
        if (written > 0 || left.length > 0) found.push({ life, complaint: 'never comes to rest', left })
      }

      const ledgers: (readonly RewardLedgerEntry[])[] = []
      for (const pc of pcs) {
        pc.use()
        const ledger = await readLedger()
        ledgers.push(ledger)
        expect(await verifyLedgerChain()).toMatchObject({ ok: true })
      }
      const idsOf = (ledger: readonly RewardLedgerEntry[]) => ledger.map(({ id }) => id).sort()
      expect(idsOf(ledgers[0]!)).toEqual(idsOf(ledgers[1]!))

      const { completions, habitLogs } = await gatherActivity()
      const standing = new Set([
        ...[...finishedTaskKeys(completions)].map((key) => ledgerKey('task', key)),
        ...[...checkInKeys(habitLogs)].map((key) => ledgerKey('habit', key)),
      ])
      const actual = actualCoins(ledgers[0]!)
      for (const [thing, coins] of expectedCoins(ledgers[0]!, standing))
        if (actual.get(thing) !== coins) found.push({ life, thing, coins, paid: actual.get(thing) })
      const perDay = new Map<string, number>()
      for (const { day, source, coins } of ledgers[0]!)
        if (earningSources.has(source) || ['reverse', 'dup', 'cap'].includes(source))
          perDay.set(day, (perDay.get(day) ?? 0) + coins)
      // Corrections are counted in: 62 coins with a cap of -2 are within the limit, and taking
      // back may not push a day below 0.
      for (const [day, coins] of perDay) if (coins > 60 || coins < 0) found.push({ life, day, coins })
    }
    expect(found).toEqual([])
  },
)

test('a second room bought on both PCs is paid for once', async () => {
  const pcs = [await openPageDatabase(), await openPageDatabase()]
  for (const { store } of pcs) store.setSyncState('enabled', '1')
  for (const [index, pc] of pcs.entries()) {
    pc.use()
    const appender = await openLedgerAppender()
    // The source ids differ, so neither gift passes for a copy of the other and both PCs have
    // coins to spend.
    await appender.append({ day: '2026-05-01', source: 'quest', source_id: `gift-${index}`, coins: 1000 })
    await buyItem('room-second')
  }
  for (let round = 0; round < 3; round += 1) {
    exchange(pcs)
    for (const pc of pcs) {
      pc.use()
      await reconcileRewards()
    }
  }
  for (const pc of pcs) {
    pc.use()
    const spent = (await readLedger()).filter(({ source }) => source === 'spend' || source === 'reverse')
    // Two purchases alone would come to -1800; a reversal of 900 has to bring that back to a
    // single price.
    expect(spent.reduce((sum, { coins }) => sum + coins, 0)).toBe(-900)
  }
})
