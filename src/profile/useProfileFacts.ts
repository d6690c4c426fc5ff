import { useEffect, useState } from 'react'
import { diaryService } from '@/diary/diaryService.ts'
import { betterDays, signalsSince } from '@/diary/insights/insights.ts'
import { useDiaryKey } from '@/diary/lock/useDiaryKey.ts'
import { activityHistory, type History } from '@/history/historyService.ts'
import type { Badge } from '@/rewards/badges/badges.ts'
import { rewardService } from '@/rewards/rewardService.ts'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useChanges } from '@/store/useChanges.ts'

/** A locked diary gives nothing away, not even what makes a good day. */
async function readMoodFactor(): Promise<string | undefined> {
  if (await diaryService.isLocked()) return undefined
  const [entries, signals] = await Promise.all([
    diaryService.getAll(),
    diaryService.getSignals(signalsSince()),
  ])
  const readable = entries.filter(({ locked }) => !locked)
  return betterDays(readable, signals)[0]?.label
}

export type ProfileFacts = {
  /** Null until it has been read. */
  readonly history: History | null
  readonly moodFactor: string | undefined
  /** Newest first. */
  readonly shelf: readonly Badge[]
}

/** Everything that the page tells of the past. What cannot be read is left out: the page itself always shows. */
export function useProfileFacts(): ProfileFacts {
  const { enabled, version } = useRewards()
  const changes = useChanges(
    'pomodoro_sessions',
    'task_completions',
    'habit_logs',
    'diary_entries',
    'goal_steps',
    'goals',
  )
  const hasDiaryKey = useDiaryKey()
  const [history, setHistory] = useState<History | null>(null)
  const [moodFactor, setMoodFactor] = useState<string>()
  const [badges, setBadges] = useState<readonly Badge[]>([])
  useEffect(() => {
    let isOpen = true
    const read = async () => {
      // The whole diary, for one line far down, would hold up the year at the top.
      const past = await activityHistory.load().catch(() => null)
      if (!isOpen) return
      setHistory(past)
      const factor = await readMoodFactor().catch(() => undefined)
      if (isOpen) setMoodFactor(factor)
    }
    void read()
    return () => {
      isOpen = false
    }
  }, [changes, hasDiaryKey])
  useEffect(() => {
    if (!enabled) return
    let isCurrent = true
    rewardService.listBadges().then(
      (unlocked) => isCurrent && setBadges(unlocked),
      () => isCurrent && setBadges([]),
    )
    return () => {
      isCurrent = false
    }
  }, [enabled, version])
  return { history, moodFactor, shelf: enabled ? badges : [] }
}
