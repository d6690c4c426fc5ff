// @vitest-environment happy-dom
import { act, renderHook, waitFor } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { habitService } from './habitService.ts'
import { habitStats } from './habitStats.ts'
import { HabitsProvider, useHabits } from './habitsStore.tsx'

afterEach(() => vi.useRealTimers())

async function openStore() {
  const { result } = renderHook(useHabits, { wrapper: HabitsProvider })
  await waitFor(() => expect(result.current.loading).toBe(false))
  return result
}

test('the lists follow what is done to a habit, and a failed change is passed on', async () => {
  const database = await openPageDatabase()
  const store = await openStore()
  let id = ''
  await act(async () => {
    id = await store.current.createHabit({ title: 'Read' })
  })
  await act(() => store.current.toggleHabitLog(id))
  expect(store.current.habits).toMatchObject([{ id, streak: 1, completedToday: true }])
  await act(() => store.current.archiveHabit(id))
  expect([store.current.habits.length, store.current.allHabits.length]).toEqual([0, 1])

  const repair = database.failWhen((sql) => sql.startsWith('UPDATE'))
  await act(() => expect(store.current.unarchiveHabit(id)).rejects.toThrow('disk'))
  repair()
  expect(store.current.allHabits[0]?.status).toBe('archived')
})

test.each([
  ['archived', 'archiveHabit', 'unarchiveHabit'],
  ['paused', 'pauseHabit', 'resumeHabit'],
] as const)(
  'the time in which a habit was %s is no miss, from the first moment on',
  async (_name, stop, goOn) => {
    const database = await openPageDatabase()
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 5, 1, 10) })
    const id = await habitService.create({ title: 'Read' })
    for (let day = 1; day <= 6; day += 1) await habitService.setLog(id, new Date(2026, 5, day), 'done')
    vi.setSystemTime(new Date(2026, 5, 6, 20))
    const store = await openStore()
    await act(() => store.current[stop](id))
    for (const hour of [9, 21]) {
      vi.setSystemTime(new Date(2026, 5, 20, hour))
      expect(habitStats(store.current.allHabits[0]!)).toMatchObject({ streak: 6, broken: false })
    }

    const shown: number[] = []
    const [habit] = store.current.allHabits
    await act(async () => {
      const work =
        goOn === 'resumeHabit' ? store.current.resumeHabit(habit!) : store.current.unarchiveHabit(id)
      await Promise.resolve()
      shown.push(store.current.allHabits[0]!.streak)
      await work
    })
    shown.push(store.current.habits[0]!.streak)
    expect(shown).toEqual([6, 6])
    expect(await database.query("SELECT count(*) AS days FROM habit_logs WHERE kind = 'skip'")).toEqual([
      { days: 13 },
    ])
  },
)

test('after midnight the habit is due again without a reload', async () => {
  await openPageDatabase()
  vi.useFakeTimers({
    toFake: ['Date', 'setTimeout', 'clearTimeout'],
    now: new Date(2026, 2, 6, 23, 59, 30),
  })
  const id = await habitService.create({ title: 'Read' })
  await habitService.setLog(id, new Date(), 'done')
  const { result } = renderHook(useHabits, { wrapper: HabitsProvider })
  await vi.waitFor(() => expect(result.current.habits[0]?.completedToday).toBe(true))
  act(() => void vi.advanceTimersByTime(30_100))
  expect(result.current.habits[0]).toMatchObject({ completedToday: false, streak: 1 })
})

test('a burst of check-ins asks Grove once, and only while a friend shares a habit', async () => {
  const database = await openPageDatabase()
  const refresh = vi.fn(async () => null)
  Object.assign(window.AppBridge as AppBridge, { social: { status: vi.fn(), refresh } })
  const store = await openStore()
  let id = ''
  await act(async () => {
    id = await store.current.createHabit({ title: 'Read' })
  })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await act(() => store.current.setHabitLog(id, new Date(), 'done'))
  vi.advanceTimersByTime(5000)
  expect(refresh).not.toHaveBeenCalled()

  await database.query("UPDATE habits SET shared_habit_id = 'buddy'")
  await act(() => store.current.setHabitLog(id, new Date(), 'more'))
  vi.advanceTimersByTime(1400)
  await act(() => store.current.setHabitLog(id, new Date(), 'done'))
  vi.advanceTimersByTime(1400)
  expect(refresh).not.toHaveBeenCalled()
  vi.advanceTimersByTime(100)
  expect(refresh).toHaveBeenCalledTimes(1)
})
