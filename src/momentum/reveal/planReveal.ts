import { badges, rarityTiers, type Badge, type BadgeRarity } from '@/rewards/badges/badges.ts'
import type { RewardBadge } from '@/rewards/ledger/ledgerEntry.ts'
import { levelFor, type LevelInfo } from '@/rewards/rules/levels.ts'
import type { AllTimeStats } from '@/rewards/stats/momentumStats.ts'

/** What the reveal looks at of everything that the Momentum page shows. */
export type RevealedState = {
  readonly xp?: number
  readonly stats: Partial<Pick<AllTimeStats, 'showUpStreak' | 'bestShowUpStreak' | 'activeDays'>>
  readonly badges: Readonly<Partial<Record<string, Partial<RewardBadge>>>>
}

/** What this device has already shown. */
export type SeenMarkers = {
  /** The day on which the streak was shown last. */
  readonly day: string | null
  readonly xp: number | null
}

export type RevealedBadge = Badge & Pick<RewardBadge, 'unlocked_at'>
type Streak = { readonly streak: number; readonly best: number; readonly showedToday: boolean }
type Gain = { readonly from: number; readonly to: number }

export type RevealPlan = {
  readonly streak: Streak | null
  readonly xp: Gain | null
  /** The earliest first. */
  readonly badges: readonly RevealedBadge[]
  /** Nothing to show, but from now on the XP counts as seen. */
  readonly markXpSilently: boolean
}

export type StreakBeat = Streak & { readonly type: 'streak' }
export type XpBeat = Gain & {
  readonly type: 'xp'
  readonly gain: number
  readonly before: LevelInfo
  readonly after: LevelInfo
  readonly levelUp: boolean
}
export type BadgeBeat = { readonly type: 'badge'; readonly badge: RevealedBadge }
export type MoreBeat = { readonly type: 'more'; readonly badges: readonly RevealedBadge[] }
/** One step of the reveal. Under reduced motion a single summary stands for all of them. */
export type RevealBeat = StreakBeat | XpBeat | BadgeBeat | MoreBeat | { readonly type: 'summary' }

/** So many badges come out of a crate of their own; the others share one step. */
export const revealBadgeLimit = 3

function newBadges(rows: RevealedState['badges']): RevealedBadge[] {
  return badges
    .flatMap((badge) => {
      const row = Object.hasOwn(rows, badge.id) ? rows[badge.id] : undefined
      return row && !row.seen ? [{ ...badge, unlocked_at: row.unlocked_at ?? '' }] : []
    })
    .sort((a, b) => (a.unlocked_at < b.unlocked_at ? -1 : a.unlocked_at > b.unlocked_at ? 1 : 0))
}

export function planReveal(state: RevealedState, seen: SeenMarkers, today: string): RevealPlan {
  const streak = Number(state.stats.showUpStreak) || 0
  const xp = Number(state.xp) || 0
  return {
    streak:
      streak > 0 && seen.day !== today
        ? {
            streak,
            best: state.stats.bestShowUpStreak || streak,
            showedToday: state.stats.activeDays?.includes(today) ?? false,
          }
        : null,
    xp: seen.xp !== null && xp > seen.xp ? { from: seen.xp, to: xp } : null,
    badges: newBadges(state.badges),
    markXpSilently: seen.xp === null || xp < seen.xp,
  }
}

export function revealBeats(plan: RevealPlan): RevealBeat[] {
  const beats: RevealBeat[] = []
  if (plan.streak) beats.push({ type: 'streak', ...plan.streak })
  if (plan.xp) {
    const [before, after] = [levelFor(plan.xp.from), levelFor(plan.xp.to)]
    beats.push({
      type: 'xp',
      ...plan.xp,
      gain: plan.xp.to - plan.xp.from,
      before,
      after,
      levelUp: after.level > before.level,
    })
  }
  for (const badge of plan.badges.slice(0, revealBadgeLimit)) beats.push({ type: 'badge', badge })
  const others = plan.badges.slice(revealBadgeLimit)
  if (others.length > 0) beats.push({ type: 'more', badges: others })
  return beats
}

export const beatBadges = (beat: RevealBeat): readonly RevealedBadge[] =>
  beat.type === 'badge' ? [beat.badge] : beat.type === 'more' ? beat.badges : []

export const beatBadgeIds = (beat: RevealBeat): string[] => beatBadges(beat).map(({ id }) => id)

/** A number on its way, fast at first; `time` runs from 0 to 1. */
export function easeOutCount(from: number, to: number, time: number): number {
  const left = 1 - Math.min(1, Math.max(0, time))
  return Math.round(from + (to - from) * (1 - left ** 3))
}

export function rarityEffects(rarity: BadgeRarity | (string & {})): {
  readonly flip: boolean
  readonly glow: boolean
} {
  const order = Object.hasOwn(rarityTiers, rarity) ? rarityTiers[rarity as BadgeRarity].order : 0
  return { flip: order >= 1, glow: order >= 2 }
}
