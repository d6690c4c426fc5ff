import { useCallback, useEffect, useMemo, useRef, useState, type ReactNode } from 'react'
import { onDataChanged, onSyncApplied } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { nothingEarned, RewardsContext, type RewardsValue } from './rewardsStore.tsx'
import { levelFor } from './rules/levels.ts'

/** Where finished work is written, by whatever screen or window. */
const workTables: ReadonlySet<string> = new Set(['task_completions', 'pomodoro_sessions', 'habit_logs'])

const firstRefreshMs = 400
/** Several things done in a row are told of together. */
const afterWorkMs = 1200
const everyMs = 5 * 60_000

type Refresh = RewardsValue['refresh']

/** Refreshes soon after work was done, and now and then for everything else that earns a badge. */
function useTimelyRefresh(refresh: Refresh, enabled: boolean): void {
  const isFirst = useRef(true)
  useEffect(() => {
    if (!enabled) return undefined
    let timer: ReturnType<typeof setTimeout> | undefined
    const soon = (quiet: boolean) => {
      clearTimeout(timer)
      timer = setTimeout(
        () => {
          const catchesUp = isFirst.current
          isFirst.current = false
          void refresh({ quiet: quiet || catchesUp })
        },
        isFirst.current ? firstRefreshMs : afterWorkMs,
      )
    }
    soon(false)
    // What another PC has done is no news to the user.
    let pulledAt = -Infinity
    const stops = [
      onSyncApplied(() => {
        pulledAt = Date.now()
        soon(true)
      }),
      onDataChanged((tables) => {
        if (tables.some((table) => workTables.has(table))) soon(Date.now() - pulledAt < afterWorkMs)
      }),
    ]
    const clock = setInterval(() => void refresh({ quiet: true }), everyMs)
    return () => {
      clearTimeout(timer)
      clearInterval(clock)
      for (const stop of stops) stop()
    }
  }, [refresh, enabled])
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
        if (!quiet && toasts !== false && showToast) tellRewards(result, showToast)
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
