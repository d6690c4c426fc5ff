import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { playCue } from '@/sound/cues.ts'
import { succeeds } from '@/store/succeeds.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { useCelebration } from '@/ui/celebrations/celebrations.tsx'
import { useLatest } from '@/ui/page/useLatest.ts'
import { toastSink, type ToastType } from '@/ui/toasts/toastSink.ts'
import type { HabitLogKind, HabitWithStats } from '../habit.ts'
import { logsWith } from '../habitDays.ts'
import { habitStats } from '../habitStats.ts'
import { lowerFirstLetter, streakMilestoneLabel } from '../habitWords.ts'
import { useHabits } from '../habitsStore.tsx'
import { habitDay } from './habitDay.ts'

const checkedMs = 700

const tellFailure = () => toastSink()?.('That could not be saved. Nothing was changed.', 'error')

function checkInWords(habit: HabitWithStats, kind: HabitLogKind): string {
  if (kind === 'more') return habit.full_version ? `Did more: ${habit.full_version}` : 'Did more today'
  return habit.identity ? `+1 vote for someone who ${lowerFirstLetter(habit.identity)}` : 'Done. Tiny counts.'
}

/** What the habits page does with a habit, and what is said and heard about it. */
export function useHabitActions() {
  const store = useHabits()
  const { setHabitLog, pauseHabit, resumeHabit } = store
  const { triggerCelebration } = useCelebration()
  const latest = useLatest(store)
  const [justChecked, setJustChecked] = useState<string | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  const markChecked = useCallback((id: string) => {
    clearTimeout(timer.current)
    setJustChecked(id)
    timer.current = setTimeout(() => setJustChecked(null), checkedMs)
  }, [])

  const actions = useMemo(() => {
    const now = () => new Date()
    /** A failure has been taken back on the screen; what would have followed is left out. */
    const tried = async (work: Promise<unknown>) => {
      const isDone = await succeeds(work)
      if (!isDone) tellFailure()
      return isDone
    }

    /** An Undo after midnight still means the day before. */
    const setToday = (
      habit: HabitWithStats,
      kind: HabitLogKind | null,
      message: string,
      type: ToastType = 'info',
    ) => {
      const day = now()
      return tried(
        changeWithUndo({
          message,
          type,
          isOneOfMany: true,
          change: () => setHabitLog(habit.id, day, kind),
          restore: () => setHabitLog(habit.id, day, habit.stats.todayKind),
        }),
      )
    }

    async function checkIn(habit: HabitWithStats, kind: HabitLogKind = 'done'): Promise<void> {
      const { ring } = habitDay(latest.current.habits, latest.current.allHabits)
      const allDone = ring.length > 1 && ring.every((other) => other.id === habit.id || other.completedToday)
      markChecked(habit.id)
      // The numbers themselves say whether a streak has grown: a day off the schedule adds nothing to one.
      const { streak, unit } = habitStats({ ...habit, logs: logsWith(habit.logs, now(), kind) })
      const milestone = streak > habit.stats.streak ? streakMilestoneLabel(streak, unit) : null
      const closesDay = allDone && !milestone
      if (!milestone && !allDone) playCue('habitCheck')
      const words = closesDay ? "All habits done today. That's a full day." : checkInWords(habit, kind)
      if (!(await setToday(habit, kind, words, 'success'))) return
      if (milestone) triggerCelebration('habit_milestone', `${habit.title}: ${milestone}`)
      else if (closesDay) triggerCelebration('habits')
    }

    return {
      onCheck: (habit: HabitWithStats) => void checkIn(habit),
      async onMore(habit: HabitWithStats) {
        if (!habit.completedToday) return checkIn(habit, 'more')
        markChecked(habit.id)
        playCue('habitCheck')
        await setToday(habit, 'more', checkInWords(habit, 'more'), 'success')
      },
      onLess: (habit: HabitWithStats) => void tried(setHabitLog(habit.id, now(), 'done')),
      onSkip: (habit: HabitWithStats) => setToday(habit, 'skip', 'Rest day. Your streak is safe.'),
      onClear: (habit: HabitWithStats) => setToday(habit, null, `Cleared today for ${habit.title}`),
      onPause: (habit: HabitWithStats) =>
        tried(
          changeWithUndo({
            message: `${habit.title} paused. Its history is kept.`,
            change: () => pauseHabit(habit.id),
            // Without the time of the pause no day of rest is written for it.
            restore: () => resumeHabit({ ...habit, paused_at: null }),
          }),
        ),
      onResume: (habit: HabitWithStats) =>
        void tried(
          changeWithUndo({
            message: `${habit.title} resumed.`,
            change: () => resumeHabit(habit),
            restore: () => pauseHabit(habit.id),
          }),
        ),
      onRestore: (habit: HabitWithStats) =>
        void tried(
          changeWithUndo({
            message: `${habit.title} restored.`,
            change: () => latest.current.unarchiveHabit(habit.id),
            restore: () => latest.current.archiveHabit(habit.id),
          }),
        ),
    }
  }, [setHabitLog, pauseHabit, resumeHabit, triggerCelebration, latest, markChecked])

  return { ...actions, justChecked }
}
