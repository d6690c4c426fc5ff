/*
 * Runs the reward service against a page database that is opened anew before each test. Rows go in
 * partly through the ledger appender and partly as plain SQL, which lets a test imitate finished
 * work, a restore or a changed amount. The last two tables of cases need no database: they call
 * the pace and freeze calculations with a fixed date.
 */
import { addDays } from 'date-fns'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'
import type { RewardLedgerEntry } from './ledger/ledgerEntry.ts'
import { openLedgerAppender, readLedger } from './ledger/ledgerService.ts'
import { getRewardMeta, setRewardMeta } from './ledger/rewardMetaService.ts'
import { dailyQuests, weeklyQuests } from './quests/quests.ts'
import { rewardService } from './rewardService.ts'
import { coinPace, isFreezePending } from './stateService.ts'

let database: PageDatabase
beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  database = await openPageDatabase()
})

/**
 * The id is made from the amount, so gifts of different amounts have different ids.
 */
const give = async (coins: number) =>
  (await openLedgerAppender()).append({
    day: '2026-01-01',
    source: 'quest',
    source_id: `gift-${coins}`,
    coins,
  })

// Claims the quest with too low a value, then with a value that no stored work bears out, and then
// twice at once after the work is there.
test('a quest is paid once, and only when it is truly done', async () => {
  // A day on which "Finish 3 tasks" is offered.
  let now = new Date(2026, 5, 1, 12)
  // Which quests are offered depends on the day, so the date moves on until this one turns up.
  while (!dailyQuests(now).some(({ id }) => id === 'tasks3')) now = addDays(now, 1)
  // Only `Date` is faked; timers stay real, so that asynchronous work is not held up.
  vi.useFakeTimers({ now, toFake: ['Date'] })
  const quest = dailyQuests(now).find(({ id }) => id === 'tasks3')!
  expect(await rewardService.claimQuest(quest, 2)).toBeUndefined()
  // The value reaches the target of 3, yet no completion is stored: the caller's number alone
  // earns nothing.
  expect(await rewardService.claimQuest(quest, 3)).toBeUndefined()
  for (const id of ['a', 'b', 'c'])
    await database.query('INSERT INTO task_completions (id, title, completed_at) VALUES (?, ?, ?)', [
      id,
      'Write',
      now.toISOString(),
    ])
  // Both claims start before either has finished. They run one after the other, so the first is
  // paid the 6 coins of a daily quest and the second finds it paid.
  const claims = await Promise.all([rewardService.claimQuest(quest, 3), rewardService.claimQuest(quest, 3)])
  expect(claims.map((row) => row?.coins)).toEqual([6, undefined])
  vi.useRealTimers()
})

test('a mission that is done on a working day pays all its XP there, and the coins that the day has left', async () => {
  let friday = new Date(2026, 5, 5, 18)
  const mission = () => weeklyQuests(friday).find(({ id }) => id === 'w-show5')
  // Steps by whole weeks, so the day stays a Friday.
  while (!mission()) friday = addDays(friday, 7)
  vi.useFakeTimers({ now: friday, toFake: ['Date'] })
  // Registered before the first expectation, so the real clock comes back even if the test fails.
  onTestFinished(() => void vi.useRealTimers())
  // One completion for each day from Monday to Friday, which makes the five days the mission asks
  // for.
  for (let back = 4; back >= 0; back -= 1)
    await database.query('INSERT INTO task_completions (id, title, completed_at) VALUES (?, ?, ?)', [
      `${back}`,
      'Write',
      addDays(friday, -back).toISOString(),
    ])
  const appender = await openLedgerAppender()
  // Leaves 60 - 51 = 9 coins of the daily limit. The mission is worth 20, so 9 are paid, while its
  // 80 XP are not cut.
  await appender.append({ day: dayKey(friday), source: 'focus', source_id: 'long', coins: 51 })
  expect(await rewardService.claimQuest(mission()!, 5)).toMatchObject({ coins: 9, xp: 80 })
})

test('closed days are kept once each, the last 400 of them', async () => {
  const days = Array.from({ length: 401 }, (_, index) => dayKey(addDays(new Date(2026, 0, 1), index)))
  // The list starts full, with 400 of the 401 days.
  await setRewardMeta('closed_days', days.slice(0, 400))
  // The new day comes twice and `days[5]` is already there, so a single day is added and just the
  // oldest drops out. Without the queue the calls could read the same old list and overwrite one
  // another.
  await Promise.all([days[400]!, days[400]!, days[5]!].map((day) => rewardService.markDayClosed(day)))
  expect(await getRewardMeta('closed_days')).toEqual(days.slice(1))
})

test('badges are seen one by one, or all at once', async () => {
  // `gone` is no badge the application knows: the list leaves it out, but its row still counts as
  // unseen.
  for (const id of ['first-step', 'first-note', 'gone'])
    await database.query('INSERT INTO reward_badges (badge_id, unlocked_at) VALUES (?, ?)', [id, '2026'])
  // Reads the table itself, so rows of unknown badges are counted as well.
  const unseen = async () =>
    (await database.query<{ badge_id: string }>('SELECT badge_id FROM reward_badges WHERE seen = 0')).length
  expect((await rewardService.listBadges()).map(({ name }) => name)).toEqual(['First Step', 'First Note'])
  await rewardService.markBadgesSeen(['first-step'])
  expect(await unseen()).toBe(2)
  await rewardService.markBadgesSeen()
  expect(await unseen()).toBe(0)
})

test('a changed amount is noticed, a changed note is not', async () => {
  for (const coins of [1, 2.5, 3]) await give(coins)
  // 2.5 coins are stored as 3. The first row has no hash before it, the later ones carry one of 64
  // characters.
  expect((await readLedger()).map(({ seq, coins, prev_hash }) => [seq, coins, prev_hash!.length])).toEqual([
    [1, 1, 0],
    [2, 3, 64],
    [3, 3, 64],
  ])
  // Note and meta may change without breaking the chain; the amount, changed next, may not.
  await database.query("UPDATE reward_ledger SET note = 'x', meta = '{}'")
  expect(await rewardService.verify()).toEqual({ ok: true, rows: 3, brokenAt: null })
  await database.query('UPDATE reward_ledger SET coins = 1000 WHERE seq = 2')
  expect(await rewardService.verify()).toEqual({ ok: false, rows: 3, brokenAt: 2 })
})

test('in a long ledger a change is found, and what a restore did to it is none', async () => {
  // Makes a ledger of thousands of rows, so that the check is tried on far more than a handful.
  const appender = await openLedgerAppender()
  await appender.appendTogether(
    Array.from({ length: 4100 }, (_, index) => ({
      day: '2026-01-01',
      source: 'task' as const,
      source_id: `t${index}`,
      coins: 1,
    })),
  )
  expect(await rewardService.verify()).toEqual({ ok: true, rows: 4100, brokenAt: null })

  // A restore takes the last rows away, new ones come, and a PC that was off brings some of the old ones back.
  await database.query('CREATE TABLE away AS SELECT * FROM reward_ledger WHERE seq > 4097')
  // Takes away 1, 2000 and 4097 to 4100, six rows in all, which leaves 4094. Row 4097 was not
  // copied to `away`, so it does not come back.
  await database.query('DELETE FROM reward_ledger WHERE seq IN (1, 2000) OR seq > 4096')
  const afterwards = await openLedgerAppender()
  await afterwards.append({ day: '2026-01-02', source: 'task', source_id: 'later', coins: 1 })
  await database.query('INSERT INTO reward_ledger SELECT * FROM away')
  // 4094 rows, the new one and the three brought back make 4098. The gaps are not reported as a
  // break.
  expect(await rewardService.verify()).toEqual({ ok: true, rows: 4098, brokenAt: null })

  // An altered amount is still found at its own row, although rows are missing before and after
  // it.
  await database.query('UPDATE reward_ledger SET coins = 9 WHERE seq = 4050')
  expect(await rewardService.verify()).toEqual({ ok: false, rows: 4098, brokenAt: 4050 })
})

// The statements take the present time as their one parameter. The pairs mark the borders: 5
// minutes of focus count and 4 do not, a check-in without a kind counts and a skipped one does
// not.
test.each([
  ['nothing', '', false],
  ['a task', "INSERT INTO task_completions (id, completed_at) VALUES ('a', ?)", true],
  [
    'five minutes of focus',
    "INSERT INTO pomodoro_sessions (id, start_at, duration_minutes) VALUES ('a', ?, 5)",
    true,
  ],
  ['less of it', "INSERT INTO pomodoro_sessions (id, start_at, duration_minutes) VALUES ('a', ?, 4)", false],
  ['an older check-in', "INSERT INTO habit_logs (id, completed_at) VALUES ('a', ?)", true],
  ['a day of rest', "INSERT INTO habit_logs (id, completed_at, kind) VALUES ('a', ?, 'skip')", false],
])('with %s today the user has shown up or not', async (_name, sql, shownUp) => {
  if (sql) await database.query(sql, [new Date().toISOString()])
  expect(await rewardService.hasShownUpToday()).toBe(shownUp)
})

// Today is 10 June here. The 50 coins of 3 June are too old to count in either case.
test('the pace is that of the days with earnings, or of today', () => {
  const now = new Date(2026, 5, 10, 12)
  const row = (day: string, coins: number) =>
    ({ id: day, day, source: 'task', source_id: day, coins }) as RewardLedgerEntry
  const older = row('2026-06-03', 50)
  // With no earlier day left to go by, today's 12 coins are the pace.
  expect(coinPace([older, row('2026-06-10', 12)], now)).toBe(12)
  const lately = [older, row('2026-06-04', 10), row('2026-06-09', 21)]
  const spent = { ...row('2026-06-08', -45), source: 'spend' } as const
  // The two days that earned give (10 + 21) / 2 = 15.5, rounded to 16. Days without earnings do
  // not lower the mean, and the 45 coins spent are ignored.
  expect(coinPace([...lately, spent], now)).toBe(16)
})

// Seen from 10 June, a freeze is awaited when yesterday alone is open and the day before was
// active or frozen. It is not when yesterday is covered, when today is already active, or when two
// days in a row are missed with one freeze held.
test.each([
  [[], [], false],
  [['2026-06-08'], [], true],
  [['2026-06-08'], ['2026-06-09'], false],
  [['2026-06-09'], [], false],
  [['2026-06-08', '2026-06-10'], [], false],
  [['2026-06-07'], [], false],
  [['2026-06-07'], ['2026-06-08'], true],
])('active %j, frozen %j: a freeze is awaited: %s', (active, frozenDays, pending) => {
  const freezes = { held: 1, frozenDays, earned: [] }
  expect(isFreezePending(active, freezes, new Date(2026, 5, 10, 12))).toBe(pending)
})
