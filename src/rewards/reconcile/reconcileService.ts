import type { Statement } from '@bridge/appBridge.ts'
import { runQuery, runTogether } from '@/platform/index.ts'
import { unasked } from '@/platform/writeRows.ts'
import type { Badge } from '../badges/badges.ts'
import type { AppendedEntry, RewardBadge } from '../ledger/ledgerEntry.ts'
import { openLedgerAppender, ledgerDeviceId, readLedgerRows } from '../ledger/ledgerService.ts'
import { getRewardMeta, rewardMetaStatement } from '../ledger/rewardMetaService.ts'
import { defaultFreezes, type StreakFreezes } from '../ledger/streakFreezes.ts'
import { computeMomentumStats, gatherActivity } from './activityService.ts'
import { planReconcile, type OtherPcs, type WelcomeBack } from './planReconcile.ts'
import { standingOf, type Standing } from './standing.ts'

export type ReconcileResult = {
  /** Every row written, in order. */
  readonly added: readonly AppendedEntry[]
  readonly freezesUsed: readonly string[]
  readonly freezesEarned: readonly string[]
  readonly welcomeBack: WelcomeBack | null
  readonly badges: readonly Badge[]
}

/** Rows that are written in one piece: most days have a handful, years of unpaid work have thousands. */
const pieceSize = 500

/** The moment from which work is paid, set once. */
async function readStart(now: Date): Promise<string> {
  const stored = await getRewardMeta<string>('started_at')
  if (stored) return stored
  await runTogether([unasked(rewardMetaStatement('started_at', now.toISOString()))])
  return now.toISOString()
}

const unlockStatement = ({ id }: Badge, now: Date): Statement =>
  unasked({
    sql: 'INSERT OR IGNORE INTO reward_badges (badge_id, unlocked_at, seen) VALUES (?, ?, 0)',
    params: [id, now.toISOString()],
  })

/**
 * Turns work that was done anywhere in the application into coins and XP, and puts right what was undone or paid on two
 * PCs. It is idempotent: running it again changes nothing. Always called through `runSerialized`.
 */
export const reconcileRewards = async (now: Date = new Date()): Promise<ReconcileResult> =>
  (await settleRewards(now)).result

/** A reconcile, with what the rewards have come to. */
export async function settleRewards(
  now: Date,
  otherPcs: OtherPcs = 'none',
): Promise<{ readonly result: ReconcileResult; readonly standing: Standing }> {
  const startedAt = await readStart(now)
  const [deviceId, activity, ledger, freezes, closedDays, badgeRows] = await Promise.all([
    ledgerDeviceId(),
    gatherActivity(),
    readLedgerRows(),
    getRewardMeta<StreakFreezes>('freezes'),
    getRewardMeta<readonly string[]>('closed_days', []),
    runQuery<Pick<RewardBadge, 'badge_id' | 'seen'>>('SELECT badge_id, seen FROM reward_badges'),
  ])
  const stats = await computeMomentumStats(activity, defaultFreezes, closedDays, now)
  const plan = planReconcile({
    now,
    otherPcs,
    startedAt,
    deviceId,
    activity,
    ledger,
    freezes: freezes ?? null,
    unlockedBadges: new Set(badgeRows.map(({ badge_id }) => badge_id)),
    stats: stats.stats,
  })

  const others = plan.badges.map((badge) => unlockStatement(badge, now))
  if (JSON.stringify(plan.freezes) !== JSON.stringify(freezes)) {
    others.push(unasked(rewardMetaStatement('freezes', plan.freezes)))
  }
  const added = plan.entries.length > 0 ? await writeEntries(plan.entries, others) : []
  if (plan.entries.length === 0) await runTogether(others)
  const unseen = badgeRows.filter(({ seen }) => !seen).length + plan.badges.length
  return {
    result: {
      added,
      freezesUsed: plan.freezesUsed,
      freezesEarned: plan.freezesEarned,
      welcomeBack: added.some(({ source }) => source === 'restart') ? plan.welcomeBack : null,
      badges: plan.badges,
    },
    standing: standingOf(plan.ledger, stats, unseen, now),
  }
}

/** What the rewards have come to so far; nothing is written. */
export async function readStanding(now: Date): Promise<Standing> {
  const [ledger, closedDays, unseen] = await Promise.all([
    readLedgerRows(),
    getRewardMeta<readonly string[]>('closed_days', []),
    runQuery('SELECT badge_id FROM reward_badges WHERE NOT seen'),
  ])
  return standingOf(
    ledger,
    await computeMomentumStats(null, defaultFreezes, closedDays, now),
    unseen.length,
    now,
  )
}

async function writeEntries(
  entries: Parameters<Awaited<ReturnType<typeof openLedgerAppender>>['appendTogether']>[0],
  others: readonly Statement[],
): Promise<readonly AppendedEntry[]> {
  const appender = await openLedgerAppender()
  for (let from = 0; from < entries.length; from += pieceSize) {
    const isLast = from + pieceSize >= entries.length
    await appender.appendTogether(entries.slice(from, from + pieceSize), isLast ? others : [])
  }
  return appender.added
}
