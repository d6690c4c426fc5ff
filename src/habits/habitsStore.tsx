import { dayKey } from '@/dates/dates.ts'
import { hasGrove, onSocialChanged, socialApi } from '@/platform/index.ts'
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import type { Habit, HabitLogKind, HabitPatch, HabitWithStats, NewHabit } from './habit.ts'
import { isCheckedInKind } from './habitDays.ts'
import { habitService } from './habitService.ts'
import { habitStats } from './habitStats.ts'

export type HabitsValue = {
  /** Active habits, oldest first. */
  readonly habits: readonly HabitWithStats[]
  /** Also the paused and archived ones. */
  readonly allHabits: readonly HabitWithStats[]
  /** True until the first load has ended. */
  readonly loading: boolean
  readonly error: unknown
  refreshHabits(): Promise<void>
  createHabit(fields: NewHabit): Promise<string>
  updateHabit(id: string, patch: HabitPatch): Promise<void>
  deleteHabit(id: string): Promise<void>
  /** No kind clears the day. */
  setHabitLog(id: string, date: Date, kind?: HabitLogKind | null): Promise<void>
  toggleHabitLog(id: string, date?: Date): Promise<void>
  pauseHabit(id: string): Promise<void>
  /** Takes the habit itself: its `paused_at` decides which days become days of rest. */
  resumeHabit(habit: Pick<Habit, 'id' | 'paused_at'>): Promise<void>
  archiveHabit(id: string): Promise<void>
  unarchiveHabit(id: string): Promise<void>
}

const dayCheckMs = 60_000
const groveDelayMs = 1500

export const HabitsContext = createContext<HabitsValue | undefined>(undefined)

/** The habits store; nothing outside its provider, as in the small windows. */
export const useHabits = (): HabitsValue => useContext(HabitsContext) as HabitsValue

function withStats(habit: Habit): HabitWithStats {
  const stats = habitStats(habit)
  return {
    ...habit,
    stats,
    streak: stats.streak,
    maxStreak: stats.best,
    completedToday: isCheckedInKind(stats.todayKind),
  }
}

function useToday(): string {
  const [day, setDay] = useState(() => dayKey())
  useEffect(() => {
    const timer = setInterval(() => setDay(dayKey()), dayCheckMs)
    return () => clearInterval(timer)
  }, [])
  return day
}

/** Asks Grove to publish check-ins, once for a burst of them and only when a friend can see one of the habits. */
function useGroveNudge(list: { readonly current: readonly Habit[] }): () => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  return useCallback(() => {
    if (!hasGrove() || !list.current.some((habit) => habit.shared_habit_id)) return
    clearTimeout(timer.current)
    timer.current = setTimeout(() => void socialApi.refresh(), groveDelayMs)
  }, [list])
}

export function HabitsProvider({ children }: { readonly children?: ReactNode }) {
  const [list, setList] = useState<readonly Habit[]>([])
  const [loading, setLoading] = useState(true)
  const [error, setError] = useState<unknown>(null)
  const day = useToday()
  const latest = useRef<readonly Habit[]>([])
  const nudgeGrove = useGroveNudge(latest)

  const refreshHabits = useCallback(async () => {
    try {
      latest.current = await habitService.getAll()
      setList(latest.current)
      setError(null)
    } catch (failure) {
      setError(failure)
    }
    setLoading(false)
  }, [])

  useEffect(() => {
    void refreshHabits()
    return onSocialChanged((change) => {
      if (change.parts?.includes('habits')) void refreshHabits()
    })
  }, [refreshHabits])

  const operations = useMemo(() => {
    const thenReload = async <T,>(work: Promise<T>): Promise<T> => {
      try {
        return await work
      } finally {
        await refreshHabits()
      }
    }
    const checkIn = async (work: Promise<void>) => {
      await thenReload(work)
      nudgeGrove()
    }
    return {
      refreshHabits,
      createHabit: (fields: NewHabit) => thenReload(habitService.create(fields)),
      updateHabit: (id: string, patch: HabitPatch) => thenReload(habitService.update(id, patch)),
      deleteHabit: (id: string) => thenReload(habitService.delete(id)),
      setHabitLog: (id: string, date: Date, kind?: HabitLogKind | null) =>
        checkIn(habitService.setLog(id, date, kind)),
      toggleHabitLog: (id: string, date: Date = new Date()) => checkIn(habitService.toggleLog(id, date)),
      pauseHabit: (id: string) => thenReload(habitService.pause(id)),
      resumeHabit: (habit: Pick<Habit, 'id' | 'paused_at'>) => checkIn(habitService.resume(habit)),
      archiveHabit: (id: string) => thenReload(habitService.update(id, { status: 'archived' })),
      unarchiveHabit: (id: string) =>
        thenReload(habitService.update(id, { status: 'active', paused_at: null })),
    }
  }, [refreshHabits, nudgeGrove])

  // The day is no input of the numbers, but they all change with it.
  // eslint-disable-next-line react/exhaustive-deps
  const allHabits = useMemo(() => list.map(withStats), [list, day])
  const value = useMemo(
    () => ({
      habits: allHabits.filter((habit) => habit.status === 'active'),
      allHabits,
      loading,
      error,
      ...operations,
    }),
    [allHabits, loading, error, operations],
  )
  return <HabitsContext value={value}>{children}</HabitsContext>
}
