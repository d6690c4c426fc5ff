import { createStore } from 'zustand/vanilla'
import { dayKey, parseDateValue } from '@/dates/dates.ts'
import { keepTime } from '@/dates/keepTime.ts'
import { hasGrove, socialApi } from '@/platform/index.ts'
import { withFields, withoutRows } from '@/store/drafts.ts'
import { createFeature, type FeatureStore } from '@/store/feature.tsx'
import { createRowStore, type Draft } from '@/store/rowStore.ts'
import type { Habit, HabitLogKind, HabitPatch, HabitWithStats, NewHabit } from './habit.ts'
import { daysToRest, isCheckedInKind, logsWith, restsSince } from './habitDays.ts'
import { createHabitReader, habitService } from './habitService.ts'
import { habitStats } from './habitStats.ts'
import { pastAfter } from './scheduleHistory.ts'

type HabitLists = {
  /** Active habits, oldest first. */
  readonly habits: readonly HabitWithStats[]
  /** Also the paused and archived ones. */
  readonly allHabits: readonly HabitWithStats[]
  /** True until the first load has ended. */
  readonly loading: boolean
  readonly error: unknown
}

/** A change shows at once. It resolves when it is on disk, and rejects when it could not be written. */
export type HabitsValue = HabitLists & {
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

type Rows = { readonly habits: readonly Habit[] }

const groveDelayMs = 1500

const changed =
  (id: string, change: (habit: Habit) => Partial<Habit>): Draft<Rows> =>
  ({ habits }) => ({
    habits: habits.map((habit) => (habit.id === id ? { ...habit, ...change(habit) } : habit)),
  })

const withLog = (id: string, date: Date, kind: HabitLogKind | null): Draft<Rows> =>
  changed(id, ({ logs }) => ({ logs: logsWith(logs, date, kind) }))

const resumed = ({ id, paused_at }: Pick<Habit, 'id' | 'paused_at'>): Draft<Rows> =>
  changed(id, ({ logs }) => {
    const logged = new Set(logs.map(({ day }) => day))
    const rest = daysToRest(parseDateValue(paused_at), (day) => logged.has(day))
    const restLogs = rest.map((date) => ({ day: dayKey(date), kind: 'skip' as const }))
    return { status: 'active', paused_at: null, logs: [...logs, ...restLogs] }
  })

/** The numbers of a habit that has not changed stay as they are until the day ends. */
function createStatistics(): (habit: Habit) => HabitWithStats {
  let day = ''
  let known = new WeakMap<Habit, HabitWithStats>()
  return (habit) => {
    if (day !== dayKey()) {
      day = dayKey()
      known = new WeakMap()
    }
    const before = known.get(habit)
    if (before) return before
    const stats = habitStats(habit)
    const entry = {
      ...habit,
      stats,
      streak: stats.streak,
      maxStreak: stats.best,
      completedToday: isCheckedInKind(stats.todayKind),
    }
    known.set(habit, entry)
    return entry
  }
}

export function createHabitsStore(): FeatureStore<HabitsValue> {
  const readHabits = createHabitReader()
  const store = createRowStore<Rows>({
    // Past schedules stand in `app_meta`.
    tables: ['habits', 'habit_logs', 'app_meta'],
    read: async () => ({ habits: await readHabits() }),
    empty: { habits: [] },
  })
  const withStats = createStatistics()

  const lists = (): HabitLists => {
    const { rows, loading, error } = store.state.getState()
    const allHabits = rows.habits.map(withStats)
    return { habits: allHabits.filter((habit) => habit.status === 'active'), allHabits, loading, error }
  }

  let groveTimer: ReturnType<typeof setTimeout> | undefined
  /** Asks Grove to publish check-ins, once for a burst of them and only when a friend can see one of the habits. */
  function nudgeGrove(): void {
    if (!hasGrove() || !store.rows().habits.some((habit) => habit.shared_habit_id)) return
    clearTimeout(groveTimer)
    groveTimer = setTimeout(() => void socialApi.refresh(), groveDelayMs)
  }

  const update = (id: string, patch: HabitPatch) =>
    store.change(
      changed(id, (habit) => ({ ...patch, past_schedules: pastAfter(habit, patch) })),
      () => habitService.update(id, patch),
    )
  const checkIn = async (draft: Draft<Rows>, write: () => Promise<void>) => {
    await store.change(draft, write)
    nudgeGrove()
  }

  const habitOf = (id: string) => store.rows().habits.find((habit) => habit.id === id)
  const resume = (habit: Pick<Habit, 'id' | 'paused_at'>) =>
    checkIn(resumed(habit), () => habitService.resume(habit))

  const value = createStore<HabitsValue>(() => ({
    ...lists(),
    refreshHabits: store.reload,
    async createHabit(fields) {
      const id = await habitService.create(fields)
      await store.reload()
      return id
    },
    updateHabit: update,
    deleteHabit: (id) => store.change(withoutRows('habits', [id]), () => habitService.delete(id)),
    setHabitLog: (id, date, kind = null) =>
      checkIn(withLog(id, date, kind), () => habitService.setLog(id, date, kind)),
    toggleHabitLog(id, date = new Date()) {
      const day = dayKey(date)
      const logs = habitOf(id)?.logs ?? []
      const isIn = logs.some((log) => log.day === day && log.kind !== 'skip')
      return checkIn(withLog(id, date, isIn ? null : 'done'), () => habitService.toggleLog(id, date))
    },
    pauseHabit: (id) =>
      store.change(
        withFields('habits', [id], { status: 'paused', paused_at: new Date().toISOString() }),
        () => habitService.pause(id),
      ),
    resumeHabit: resume,
    archiveHabit(id) {
      const since = restsSince(habitOf(id) ?? {}) ?? new Date()
      return update(id, { status: 'archived', paused_at: since.toISOString() })
    },
    unarchiveHabit: (id) => resume({ id, paused_at: restsSince(habitOf(id) ?? {})?.toISOString() ?? null }),
  }))
  const show = () => value.setState(lists())
  store.state.subscribe(show)

  return {
    value,
    open() {
      const close = store.open()
      let day = dayKey()
      const stopClock = keepTime(() => {
        if (day === dayKey()) return
        day = dayKey()
        show()
      })
      return () => {
        close()
        stopClock()
        clearTimeout(groveTimer)
      }
    },
  }
}

/** The habits of the main window. */
export const [HabitsProvider, useHabits] = createFeature(createHabitsStore)
