import { useCallback, useEffect, useMemo, useState, type ReactNode } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { onDataChanged, onSyncApplied } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useMayAdd } from '@/store/housekeeping.ts'
import { useNow } from '@/ui/page/useNow.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { nothingEarned, RewardsContext, type RewardsValue } from './rewardsStore.tsx'
import { levelFor } from './rules/levels.ts'

/** Where finished work is written, by whatever screen or window. */
const workTables: ReadonlySet<string> = new Set(['task_completions', 'pomodoro_sessions', 'habit_logs'])
const rewardTables: ReadonlySet<string> = new Set(['reward_ledger', 'reward_badges', 'reward_meta'])

const startMs = 400
/** Several things done in a row are told of together. */
const afterWorkMs = 1200
/** A note is saved many times while it is typed, and may earn a badge once. */
const afterOthersMs = 5000

type Refresh = RewardsValue['refresh']

/** Refreshes with each new day, once this PC has caught up, and after every change of rows: nearly any of them may earn a badge. */
function useTimelyRefresh(refresh: Refresh, enabled: boolean): void {
  const today = dayKey(useNow())
  const mayAdd = useMayAdd()
  useEffect(() => {
    if (!enabled) return undefined
    let timer: ReturnType<typeof setTimeout> | undefined
    /** Work is about to be told of: a quiet refresh before that would pay it without a word. */
    let hasNews = false
    const refreshIn = (delay: number, quiet: boolean) => {
      clearTimeout(timer)
      hasNews = !quiet
      timer = setTimeout(() => {
        timer = undefined
        hasNews = false
        void refresh({ quiet })
      }, delay)
    }
    refreshIn(startMs, true)
    // What another PC has done is no news to the user.
    let pulledAt = -Infinity
    const stops = [
      onSyncApplied(() => {
        pulledAt = Date.now()
        refreshIn(afterWorkMs, true)
      }),
      onDataChanged((tables) => {
        const isAmong = (names: ReadonlySet<string>) => tables.some((table) => names.has(table))
        if (isAmong(workTables)) refreshIn(afterWorkMs, Date.now() - pulledAt < afterWorkMs)
        else if (isAmong(rewardTables) && !hasNews) refreshIn(0, true)
        else if (timer === undefined) refreshIn(afterOthersMs, true)
      }),
    ]
    return () => {
      clearTimeout(timer)
      for (const stop of stops) stop()
    }
  }, [refresh, enabled, today, mayAdd])
}

export function RewardsProvider({ children }: { readonly children: ReactNode }) {
  const { enabled, toasts } = useSettings().settings.momentum
  const showToast = useToast()?.showToast
  const [shown, setShown] = useState({ ...nothingEarned, ready: false, version: 0 })

  const refresh = useCallback<Refresh>(
    async ({ quiet = false } = {}) => {
      if (enabled === false) return null
      try {
        // Fetched after the first page stands: nothing of it is needed to draw one.
        const { rewardService, tellRewards } = await import('./rewardDesk.ts')
        const { result, standing } = await rewardService.settle()
        setShown((before) => ({ ...standing, ready: true, version: before.version + 1 }))
        if (result && !quiet && toasts !== false && showToast) tellRewards(result, showToast)
        return result
      } catch (error) {
        console.warn('The rewards could not be brought up to date:', error)
        return null
      }
    },
    [enabled, toasts, showToast],
  )
  useTimelyRefresh(refresh, enabled !== false)

  const value = useMemo(
    () => ({ ...shown, enabled: enabled !== false, level: levelFor(shown.xp), refresh }),
    [shown, enabled, refresh],
  )
  return <RewardsContext value={value}>{children}</RewardsContext>
}
