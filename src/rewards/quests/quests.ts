import { dayKey } from '@/dates/dates.ts'
import { fnv1a } from '@/random/seeded.ts'
import { weekKey } from '@/rewards/rules/dayKeys.ts'
import { rewardRules } from '@/rewards/rules/rewardRules.ts'
import type { QuestCaps } from '@/rewards/stats/momentumStats.ts'
import { subDays } from 'date-fns'
import { dailyQuestPool, weeklyQuestPool, type Quest } from './questPools.ts'

type QuestKind = 'daily' | 'weekly'
/** A quest of one day or week. Its key is paid once. */
export type OfferedQuest = Quest & {
  readonly kind: QuestKind
  readonly key: string
  readonly coins: number
  readonly xp: number
}

const questsADay = 3
/** With fewer quests left over, yesterday's are not left out. */
const fewestToChooseFrom = 8

export const previousDay = (date: Date): Date => subDays(date, 1)

/** A shuffle that is the same on every PC. */
export function hashOrder<T extends Quest>(pool: readonly T[], key: string): T[] {
  return pool
    .map((entry) => ({ entry, hash: fnv1a(`${key}:${entry.id}`) }))
    .sort((a, b) => a.hash - b.hash || (a.entry.id < b.entry.id ? -1 : 1))
    .map(({ entry }) => entry)
}

/** The first quests of different themes; what is missing then comes from the rest. */
export function pickSpread<T extends Quest>(ordered: readonly T[], count: number): T[] {
  const firstOfTheme = ordered.filter(
    (entry, index) => ordered.findIndex(({ theme }) => theme === entry.theme) === index,
  )
  return [...new Set([...firstOfTheme, ...ordered])].slice(0, count)
}

export function pickDailyQuests<T extends Quest>(
  pool: readonly T[],
  date: Date,
  leaveOut: readonly string[] = [],
): T[] {
  const fresh = pool.filter(({ id }) => !leaveOut.includes(id))
  const candidates = fresh.length >= fewestToChooseFrom ? fresh : pool
  return pickSpread(hashOrder(candidates, dayKey(date)), questsADay)
}

const possible = <T extends Quest>(pool: readonly T[], caps: Partial<QuestCaps>): T[] =>
  pool.filter(({ needs }) => !needs || caps[needs] === true)

const offered = (entry: Quest, kind: QuestKind, period: string): OfferedQuest => ({
  ...entry,
  kind,
  key: `${entry.id}@${period}`,
  ...rewardRules.quest[kind],
})

const idsOf = (quests: readonly Quest[]): string[] => quests.map(({ id }) => id)

/** Three quests, the same all day, and never the three of the day before. */
export function dailyQuests(date: Date, caps: Partial<QuestCaps> = {}): OfferedQuest[] {
  const pool = possible(dailyQuestPool, caps)
  const yesterday = previousDay(date)
  const pickOfYesterday = idsOf(pickDailyQuests(pool, yesterday))
  const pickBefore = idsOf(pickDailyQuests(pool, previousDay(yesterday)))
  const shownYesterday = idsOf(pickDailyQuests(pool, yesterday, pickBefore))

  let today = pickDailyQuests(pool, date, pickOfYesterday)
  if (today.every(({ id }) => shownYesterday.includes(id))) {
    today = pickDailyQuests(pool, date, [...pickOfYesterday, today[0]!.id])
  }
  return today.map((entry) => offered(entry, 'daily', dayKey(date)))
}

/** One or two missions, the same all week. */
export function weeklyQuests(date: Date, caps: Partial<QuestCaps> = {}): OfferedQuest[] {
  const week = weekKey(date)
  const count = fnv1a(`count:${week}`) % 2 === 0 ? 1 : 2
  const pool = possible(weeklyQuestPool, caps)
  return pickSpread(hashOrder(pool, week), count).map((entry) => offered(entry, 'weekly', week))
}
