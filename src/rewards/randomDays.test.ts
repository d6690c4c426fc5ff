import { addDays, addMinutes } from 'date-fns'
import { expect, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { seededRandom } from '@/random/seeded.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { verifyLedgerChain } from './ledger/ledgerCheckService.ts'
import { readLedger } from './ledger/ledgerService.ts'
import { getRewardMeta } from './ledger/rewardMetaService.ts'
import type { StreakFreezes } from './ledger/streakFreezes.ts'
import { gatherActivity, readActiveDays } from './reconcile/activityService.ts'
import { reconcileRewards } from './reconcile/reconcileService.ts'
import { activeDays, showUpStreak } from './stats/activeDays.ts'
import { RewardModel, type Deed } from './testing/rewardModel.ts'

/** More of them after a change of the rewards: `RANDOM_DAYS=20000`. */
const days = Number(process.env.RANDOM_DAYS) || 180
const daysPerLife = 60
const lives = Array.from({ length: Math.ceil(days / daysPerLife) }, (_, index) => index + 1)
const modelBadges = ['first-step', 'ten-tasks', 'active-30', 'show-7', 'comeback']

const coinsOf = (rows: readonly { coins: number }[]) => rows.reduce((sum, { coins }) => sum + coins, 0)

test(
  'any days on one PC, with failures and a wandering clock, pay what a reckoning by hand says',
  { timeout: 60_000 + days * 500 },
  async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    for (const life of lives) {
      const random = seededRandom(life)
      const chance = (share: number) => random() < share
      const pick = <T>(list: readonly T[]): T | undefined => list[Math.floor(random() * list.length)]
      const { query, failWhen } = await openPageDatabase()
      let now = new Date(2026, 4, 3, 9)
      let deeds: Deed[] = []
      let undone: Deed[] = []
      let made = 0
      const model = new RewardModel(now)

      const write = async (deed: Deed) => {
        deeds = [...deeds, deed]
        const id = `${deed.kind}-${life}-${(made += 1)}`
        const at = deed.at.toISOString()
        if (deed.kind === 'task')
          await query(
            'INSERT INTO task_completions (id, task_id, title, priority, was_focus, completed_at) VALUES (?, ?, ?, ?, ?, ?)',
            [id, deed.key, deed.title!, deed.high ? 3 : 1, deed.picked ? 1 : 0, at],
          )
        else if (deed.kind === 'focus')
          await query(
            'INSERT INTO pomodoro_sessions (id, start_at, end_at, duration_minutes, interrupted, type) VALUES (?, ?, ?, ?, 0, ?)',
            [deed.key, at, at, deed.minutes!, 'focus'],
          )
        else {
          const [habit, day] = deed.key.split('@')
          await query(
            'INSERT INTO habit_logs (id, habit_id, completed_at, kind, day) VALUES (?, ?, ?, ?, ?)',
            [id, habit!, at, deed.more ? 'more' : 'done', day!],
          )
        }
      }
      const undo = async (deed: Deed) => {
        deeds = deeds.filter(({ kind, key }) => kind !== deed.kind || key !== deed.key)
        undone = [...undone, deed]
        if (deed.kind === 'task') await query('DELETE FROM task_completions WHERE task_id = ?', [deed.key])
        else await query("DELETE FROM habit_logs WHERE habit_id || '@' || day = ?", [deed.key])
      }
      const act = async () => {
        const key = `${life}-${(made += 1)}`
        const dice = random()
        if (dice < 0.4)
          await write({
            kind: 'task',
            key,
            at: now,
            title: chance(0.1) ? 'ok' : 'Write',
            picked: chance(0.3),
            high: chance(0.3),
          })
        else if (dice < 0.55) await write({ kind: 'focus', key, at: now, minutes: Math.floor(random() * 70) })
        else if (dice < 0.75) {
          const habit = `h${Math.floor(random() * 4)}@${dayKey(now)}`
          if (!deeds.some((deed) => deed.key === habit))
            await write({ kind: 'habit', key: habit, at: now, more: chance(0.3) })
        } else if (dice < 0.9) {
          const deed = pick(deeds.filter(({ kind }) => kind !== 'focus'))
          if (deed) await undo(deed)
        } else {
          const again = pick(undone)
          if (again && !deeds.some(({ key: present }) => present === again.key))
            await write(again.kind === 'task' ? { ...again, at: now } : again)
        }
      }
      const settle = async () => {
        if (chance(0.2)) {
          const stop = failWhen((sql) => !sql.startsWith('SELECT') && chance(0.5))
          const outcome = await reconcileRewards(now).catch(() => null)
          stop()
          if (!outcome) await reconcileRewards(now)
        } else await reconcileRewards(now)
        model.settle(deeds, now)
      }

      await settle()
      for (let day = 0; day < daysPerLife; day += 1) {
        const isAway = chance(0.15)
        for (let deed = isAway ? 0 : Math.floor(random() ** 2 * 24); deed > 0; deed -= 1) {
          now = addMinutes(now, random() * 30)
          await act()
          if (chance(0.3)) await settle()
        }
        await settle()
        // Someone sets the clock, or flies.
        const turn = chance(0.04) ? Math.floor(random() * 8) - 3 : 1
        now = addDays(now, turn)
        now.setHours(7, 0, 0, 0)

        const ledger = await readLedger()
        const where = `life ${life}, day ${day}`
        const badgeXp = ledger.filter(({ source }) => source === 'badge').reduce((sum, { xp }) => sum + xp, 0)
        const xp = ledger.reduce((sum, row) => sum + row.xp, 0) - badgeXp
        expect({ coins: coinsOf(ledger), xp }, where).toEqual(model.totals(deeds))
      }

      const freezes = await getRewardMeta<StreakFreezes>('freezes')
      expect(freezes, `life ${life}`).toMatchObject(model.freezes())
      const activity = await gatherActivity()
      const active = activeDays(activity.completions, activity.sessions, activity.habitLogs)
      expect(await readActiveDays()).toEqual(active)
      expect(showUpStreak(active, freezes!.frozenDays, now)).toBe(model.streak(active, now))
      const unlocked = await query<{ badge_id: string }>('SELECT badge_id FROM reward_badges')
      expect(
        unlocked
          .map(({ badge_id }) => badge_id)
          .filter((id) => modelBadges.includes(id))
          .sort(),
      ).toEqual([...model.badges].sort())
      expect(await verifyLedgerChain()).toMatchObject({ ok: true })
      expect((await reconcileRewards(now)).added).toEqual([])
    }
  },
)
