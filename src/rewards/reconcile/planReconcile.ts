import { differenceInCalendarDays } from 'date-fns'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { badgeProgress, badges, type Badge } from '../badges/badges.ts'
import { earningSources, type LedgerRow } from '../ledger/ledgerEntry.ts'
import { ledgerRowDevice } from '../ledger/ledgerSums.ts'
import { streakFreezeId, type StreakFreezes } from '../ledger/streakFreezes.ts'
import {
  dailyLimitNote,
  focusReward,
  habitReward,
  joinNotes,
  payWithinDailyCap,
  restartXp,
  rewardRules,
  taskReward,
} from '../rules/rewardRules.ts'
import { streaksOf, type MomentumStats } from '../stats/momentumStats.ts'
import {
  checkInKeys,
  finishedTaskKeys,
  unpaidSince,
  type Activity,
  type ActivityItem,
  type ActivityTask,
} from './activity.ts'
import {
  boughtTwice,
  duplicateRewards,
  overDailyCap,
  undoneAndDoneAgain,
  type StandingWork,
} from './corrections.ts'
import { LedgerDraft, type DraftedEntry } from './LedgerDraft.ts'
import { applyStreakFreezes, daysBetween, recountFreezes, type FreezeChange } from './coveredDays.ts'

/** `unheard`: they may have done work that is not here yet. */
export type OtherPcs = 'none' | 'heard' | 'unheard'

export type ReconcileInput = {
  readonly now: Date
  readonly otherPcs: OtherPcs
  /** From here on work is paid. */
  readonly startedAt: string
  readonly deviceId: string
  readonly activity: Activity
  readonly ledger: readonly LedgerRow[]
  readonly freezes: Partial<StreakFreezes> | null
  readonly unlockedBadges: ReadonlySet<string>
  /** As they are without any freeze. */
  readonly stats: MomentumStats['stats']
}

export type WelcomeBack = { readonly away: number; readonly coins: number }

export type ReconcilePlan = {
  /** The rows to write, in this order. */
  readonly entries: readonly DraftedEntry[]
  readonly freezes: StreakFreezes
  readonly freezesUsed: readonly string[]
  readonly freezesEarned: readonly string[]
  readonly welcomeBack: WelcomeBack | null
  readonly badges: readonly Badge[]
  /** The ledger with the new rows. */
  readonly ledger: readonly LedgerRow[]
}

/** Everything that the ledger lacks. With these rows written the next plan is empty. */
export function planReconcile(input: ReconcileInput): ReconcilePlan {
  const { now, activity, deviceId, stats } = input
  const today = dayKey(now)
  const draft = new LedgerDraft(input.ledger, deviceId, now)

  if (draft.hasRepeats) for (const entry of duplicateRewards(draft.rows, deviceId)) draft.append(entry)
  for (const entry of boughtTwice(draft.rows, deviceId)) draft.append(entry)
  payActivity(draft, activity, new Date(input.startedAt))
  const work = { task: finishedTaskKeys(activity.completions), habit: checkInKeys(activity.habitLogs) }
  for (const entry of undoneAndDoneAgain(draft.rows, work, deviceId)) draft.append(entry)

  // What a clock that ran ahead has dated into the future counts once its day has come.
  const active = stats.activeDays.filter((day) => day <= today)
  const { freezes, used, earnedNow } = planFreezes(input, active, draft)
  const welcomeBack = payRestart(draft, active, freezes.frozenDays, today)
  takeBackOverCap(draft, work)
  const unlocked = unlockBadges(draft, input, freezes)
  return {
    entries: draft.added,
    freezes,
    freezesUsed: used,
    freezesEarned: earnedNow,
    welcomeBack,
    badges: unlocked,
    ledger: draft.rows,
  }
}

function planFreezes(
  { freezes: stored, startedAt, now, otherPcs }: ReconcileInput,
  active: readonly string[],
  draft: LedgerDraft,
): FreezeChange {
  const boughtOn = draft.rows
    .filter(({ source, source_id }) => source === 'spend' && source_id.startsWith(`${streakFreezeId}:`))
    .map(({ day }) => day)
  const workedElsewhere = new Set(
    draft.rows.filter((row) => ledgerRowDevice(row, draft.deviceId) !== draft.deviceId).map(({ day }) => day),
  )
  const recount = (freezes: Partial<StreakFreezes> | null) =>
    recountFreezes(freezes, active, { boughtOn, workedElsewhere })
  const known = recount(stored)
  const change = applyStreakFreezes(known, active, dayKey(new Date(startedAt)), now)
  const [before, after] = [stored?.checkedThrough ?? '', change.freezes.checkedThrough ?? '']
  // The last active day goes back only with something new: two PCs that differ about the date, or of which one has not
  // got all rows yet, would set the freezes to and fro without end.
  if (after < before && otherPcs !== 'none' && draft.added.length === 0)
    return { freezes: known, used: [], earnedNow: [] }
  // A gap that looks too long may be shorter once the other PCs' days are here, so it is looked at again.
  const stays = before !== '' && otherPcs === 'unheard' && after > before
  return { ...change, freezes: { ...recount(change.freezes), checkedThrough: stays ? before : after } }
}

function payActivity(draft: LedgerDraft, activity: Activity, since: Date): void {
  const tasks = new Map(activity.tasks.map((task) => [task.id, task]))
  for (const item of unpaidSince(activity, since, (kind, key) => draft.has(kind, key))) {
    // The same thing may have been done twice.
    if (!draft.has(item.kind, item.key)) payItem(draft, item, tasks)
  }
}

function payItem(draft: LedgerDraft, item: ActivityItem, tasks: ReadonlyMap<string, ActivityTask>): void {
  const day = dayKey(item.at)
  const shared = { day, source: item.kind, source_id: item.key, at: item.at.toISOString() }
  /** The coins that the day still has room for, with the words for it. */
  const within = (coins: number, note = '') => {
    const { paid, capped } = payWithinDailyCap(coins, draft.earnedOn(day))
    return { coins: paid, note: joinNotes(note, capped ? dailyLimitNote : '') }
  }
  if (item.kind === 'focus') {
    const reward = focusReward(item.row, draft.paidOn(day, 'focus'))
    if (!reward) return
    const { coins, xp, note, minutes } = reward
    draft.append({ ...shared, ...within(coins, note), xp, meta: { minutes } })
  } else if (item.kind === 'habit') {
    const { habit_id: habitId, kind } = item.row
    const { coins, xp } = habitReward(kind)
    draft.append({ ...shared, ...within(coins), xp, meta: { habitId, kind } })
  } else {
    const { row } = item
    const reward = taskReward(row, tasks.get(row.task_id ?? ''), draft.paidOn(day, 'task'))
    const { title } = row
    draft.append({
      ...shared,
      ...within(reward.coins, reward.note),
      xp: reward.xp,
      meta: { title, focus: reward.wasFocus },
    })
    const found = reward.surprise ? within(rewardRules.surprise.coins).coins : 0
    if (found > 0)
      draft.append({ ...shared, source: 'lucky', coins: found, note: 'Lucky find', meta: { title } })
  }
}

function payRestart(
  draft: LedgerDraft,
  active: readonly string[],
  frozenDays: readonly string[],
  today: string,
): WelcomeBack | null {
  const before = active.at(-2)
  if (active.at(-1) !== today || !before) return null
  const away = differenceInCalendarDays(dayOfKey(today)!, dayOfKey(before)!) - 1
  const frozen = new Set(frozenDays)
  const missed = daysBetween(before, today).filter((day) => !frozen.has(day)).length
  if (missed < rewardRules.restart.afterDaysAway) return null
  const coins = payWithinDailyCap(rewardRules.restart.coins, draft.earnedOn(today)).paid
  const isNew = draft.append({
    day: today,
    source: 'restart',
    source_id: today,
    coins,
    xp: restartXp,
    note: `Welcome back after ${away} days`,
    meta: { away },
  })
  return isNew ? { away, coins } : null
}

function takeBackOverCap(draft: LedgerDraft, work: StandingWork): void {
  const { dailyCoinCap } = rewardRules
  const rows = draft.rowsOfDaysOver(dailyCoinCap)
  for (const { row, coins } of overDailyCap(rows, draft.deviceId, dailyCoinCap, earningSources, work)) {
    const earlier = draft.rows.filter(
      ({ source, source_id }) => source === 'cap' && source_id.startsWith(row.id),
    ).length
    draft.append({
      day: row.day,
      source: 'cap',
      source_id: earlier > 0 ? `${row.id}#${earlier}` : row.id,
      coins: -coins,
      note: 'Daily limit reached on another device',
      meta: { of: row.id },
    })
  }
}

function unlockBadges(
  draft: LedgerDraft,
  { unlockedBadges, stats, now }: ReconcileInput,
  { frozenDays }: StreakFreezes,
): readonly Badge[] {
  const reached = {
    ...stats,
    ...streaksOf(stats.activeDays, frozenDays, now),
    comebacks: draft.rows.filter(({ source }) => source === 'restart').length,
  }
  const locked = badges.filter(({ id }) => !unlockedBadges.has(id))
  const unlocked = locked.filter((badge) => badgeProgress(badge, reached).done)
  for (const { id, name, rarity } of unlocked) {
    draft.append({
      day: dayKey(now),
      source: 'badge',
      source_id: id,
      xp: rewardRules.badgeXp[rarity],
      note: `Badge: ${name}`,
      meta: { badge: id },
    })
  }
  return unlocked
}
