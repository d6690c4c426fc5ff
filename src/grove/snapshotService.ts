import { addDays, startOfWeek } from 'date-fns'
import type { Snapshot } from '@bridge/grove.ts'
import { dayKey } from '@/dates/dates.ts'
import { leafSent, rememberLeaf } from '@/friends/leafMemory.ts'
import { activityHistory, type History } from '@/history/historyService.ts'
import { habitIdentities } from '@/history/insights.ts'
import { runQuery, socialApi } from '@/platform/index.ts'
import { tellsOfDiary } from '@/rewards/badges/badges.ts'
import { rewardService } from '@/rewards/rewardService.ts'
import { levelFor } from '@/rewards/rules/levels.ts'
import type { SnapshotField } from '@/settings/defaultSettings.ts'

export type Visibility = Readonly<Partial<Record<SnapshotField, boolean>>>

type Facts = {
  readonly visibility: Visibility
  readonly now?: Date
  readonly byDay?: History['byDay']
  readonly firstDay?: string | null | undefined
  /** When the Grove card was made. */
  readonly groveSince?: string | null | undefined
  readonly level?: number
  readonly badgeIds?: readonly string[]
  readonly identity?: readonly string[]
}

const monthOf = (time: string | null | undefined): string | undefined => {
  const date = new Date(time || Number.NaN)
  return Number.isNaN(date.getTime()) ? undefined : dayKey(date).slice(0, 7)
}

/** Only what is ticked, always in the same order: the publisher compares it as text. */
export function buildSnapshot({
  visibility,
  now = new Date(),
  byDay = new Map(),
  firstDay,
  groveSince,
  level = 1,
  badgeIds = [],
  identity = [],
}: Facts): Snapshot {
  const monday = startOfWeek(now, { weekStartsOn: 1 })
  const week = Array.from({ length: 7 }, (_, index) => byDay.get(dayKey(addDays(monday, index))))
  const sum = (kind: 'focus' | 'habits') =>
    Math.round(week.reduce((total, day) => total + (day?.[kind] ?? 0), 0))
  const since = monthOf(groveSince) ?? firstDay?.slice(0, 7)
  const values: Readonly<Required<{ [Key in SnapshotField]: Snapshot[Key] }>> = {
    // A day in the diary is nobody's business, not even as a tick.
    showUpWeek: week.map((day) => day !== undefined && day.focus + day.tasks + day.habits + day.steps > 0),
    shelf: badgeIds.slice(0, 5),
    since,
    focusWeekMinutes: sum('focus'),
    level: Math.max(1, Math.round(level)),
    identity: identity.slice(0, 3).map((text) => text.slice(0, 40)),
    habitsWeek: sum('habits'),
  }
  return Object.fromEntries(
    Object.entries(values).filter(
      ([key, value]) => visibility[key as SnapshotField] === true && value !== undefined,
    ),
  )
}

type Wanted = { readonly visibility?: Visibility; readonly groveSince?: string | null }

/** The little card of progress that friends may see. What is not ticked is not even read. */
export const groveSnapshot = {
  async build({ visibility = {}, groveSince }: Wanted): Promise<Snapshot> {
    const shows = (...keys: readonly SnapshotField[]) => keys.some((key) => visibility[key] === true)
    const [history, state, badges, habits] = await Promise.all([
      shows('showUpWeek', 'focusWeekMinutes', 'habitsWeek', 'since') ? activityHistory.load() : undefined,
      shows('level') ? rewardService.getGlance() : undefined,
      shows('shelf') ? rewardService.listBadges() : [],
      shows('identity')
        ? runQuery<{ status: string | null; identity: string | null }>(
            'SELECT status, identity FROM habits ORDER BY created_at',
          )
        : [],
    ])
    return buildSnapshot({
      visibility,
      groveSince,
      ...(history && { byDay: history.byDay, firstDay: history.firstDay }),
      level: levelFor(state?.xp ?? 0).level,
      badgeIds: badges.filter((badge) => !tellsOfDiary(badge)).map(({ id }) => id),
      identity: habitIdentities(habits),
    })
  },
  publishData: (data: Snapshot) => socialApi.publishSnapshot(data),
  publish: async (wanted: Wanted) => socialApi.publishSnapshot(await groveSnapshot.build(wanted)),
  leafSent,
  rememberLeaf,
}
