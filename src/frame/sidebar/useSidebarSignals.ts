import { useEffect, useMemo, useState } from 'react'
import { minuteMs } from '@/dates/milliseconds.ts'
import { calendarStore } from '@/calendar/calendarStore.ts'
import { expandOccurrences } from '@/calendar/days/recurrence.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import { useHabits } from '@/habits/habitsStore.tsx'
import { isQuietHours } from '@/platform/index.ts'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useStored } from '@/store/storedValue.ts'
import { useRows } from '@/store/useRows.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { dayPhase } from '@/dates/dayPhase.ts'
import { dayToClose } from '@/today/day/dayToClose.ts'
import { useHasDayToClose } from '@/today/onboardingStore.ts'
import { closedDay } from '@/wellness/evening/dayClosing.ts'
import { useNow } from '@/ui/page/useNow.ts'
import { useUnchanged } from '@/ui/page/useUnchanged.ts'
import {
  computeSidebarSignals,
  sidebarGlyph,
  type DayGlyph,
  type MomentumFacts,
  type SidebarSignals,
} from './sidebarSignals.ts'

const momentumEvery = 10 * minuteMs
const eventsAhead = 31 * minuteMs

type Garden = Pick<MomentumFacts, 'thirstyPlants' | 'giftReady'> & { readonly bloomed: number }
const noGarden: Garden = { thirstyPlants: 0, giftReady: false, bloomed: 0 }

function useGarden(now: Date): Garden {
  const { enabled, ready, version, showedUpToday } = useRewards()
  const [garden, setGarden] = useState(noGarden)
  const bucket = Math.floor(now.getTime() / momentumEvery)
  useEffect(() => {
    if (!enabled || !ready) return undefined
    let gone = false
    const load = async () => {
      // Not needed to draw the first page.
      const [{ gardenService }, { gardenSummary }] = await Promise.all([
        import('@/garden/gardenService.ts'),
        import('@/garden/model/growth.ts'),
      ])
      const plants = await gardenService.listPlants().catch(() => [])
      const { thirsty, giftReady } = await gardenService.status({ showedUp: showedUpToday })
      return { thirstyPlants: thirsty, giftReady, bloomed: gardenSummary(plants, new Date()).bloomed }
    }
    void load()
      .catch(() => noGarden)
      .then((next) => gone || setGarden(next))
    return () => {
      gone = true
    }
  }, [enabled, ready, version, showedUpToday, bucket])
  return enabled ? garden : noGarden
}

type SidebarNews = {
  readonly signals: SidebarSignals
  readonly glyph: DayGlyph
  /** Garden plants that have bloomed. */
  readonly bloomed: number
}

/** Gathers the facts of this minute; `computeSidebarSignals` judges them. */
export function useSidebarSignals(): SidebarNews {
  const now = useNow(minuteMs)
  const { settings } = useSettings()
  const { focusSession, focusHistory } = useTimer(({ mode, sessionType, focusHistory }) => ({
    focusSession: mode === 'running' && sessionType === 'focus',
    focusHistory,
  }))
  const { tasks, completions } = useTasks(({ tasks, completions }) => ({ tasks, completions }))
  const habits = useHabits((value) => value.habits)
  const { enabled: rewardsEnabled, unseenBadges, claimableQuests } = useRewards()
  const { available, enabled: groveEnabled, me, status } = useGrove()
  const events = useRows(calendarStore, (rows) => rows.events)
  const ending = useMemo(() => dayToClose({ tasks, completions }, now), [tasks, completions, now])
  const hasDayToClose = useHasDayToClose({ now, ending, focusHistory, habits })
  const dayClosed = useStored(closedDay)[0] === ending.day || !hasDayToClose
  const { bloomed, thirstyPlants, giftReady } = useGarden(now)

  const phase = dayPhase({
    now,
    workEnd: settings.calendar.workEnd,
    windDown: settings.wellness.windDown,
  })
  const quietNow = isQuietHours(settings.notifications.quiet, now)
  const groveReady = available && groveEnabled && me !== null
  const { requests, invites } = status.counts

  const soonEvents = useMemo(
    () => expandOccurrences(events, now, new Date(now.getTime() + eventsAhead)),
    [events, now],
  )
  const facts = useUnchanged({
    now,
    phase,
    dayClosed,
    quietNow,
    focusSession,
    tasks,
    events: soonEvents,
    habits,
    momentum: useUnchanged({
      enabled: rewardsEnabled,
      unseenBadges,
      claimableQuests,
      thirstyPlants,
      giftReady,
    }),
    grove: useUnchanged({ enabled: groveReady, requests, invites }),
  })
  const signals = useMemo(() => computeSidebarSignals(facts), [facts])
  return { signals, glyph: sidebarGlyph(now, phase), bloomed }
}
