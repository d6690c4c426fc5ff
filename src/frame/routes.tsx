import { Suspense, type ComponentType, type ReactNode } from 'react'
import type { RouteObject } from 'react-router-dom'
import { TodayPage } from '@/today/dashboard/TodayPage.tsx'
import { firstPaint } from '@/ui/page/firstPaint.ts'
import { lazyPart } from '@/ui/page/lazyPart.tsx'
import { AppLayout } from './layout/AppLayout.tsx'
import { PageFallback } from './screens/PageFallback.tsx'
import { ScreenFailure } from './screens/ScreenFailure.tsx'

type Screen = { readonly element: ReactNode; readonly fetch: () => Promise<unknown> }

/** A screen in a module and a loading boundary of its own. */
function screen(load: () => Promise<ComponentType>): Screen {
  const { Part, fetch } = lazyPart(load)
  const element = (
    <Suspense fallback={<PageFallback />}>
      <Part />
    </Suspense>
  )
  return { element, fetch }
}

const modules = {
  tasks: screen(() => import('@/tasks/TasksPage.tsx').then((m) => m.TasksPage)),
  calendar: screen(() => import('@/calendar/CalendarPage.tsx').then((m) => m.CalendarPage)),
  goals: screen(() => import('@/goals/overview/GoalsPage.tsx').then((m) => m.GoalsPage)),
  goal: screen(() => import('./screens/GoalScreen.tsx').then((m) => m.GoalScreen)),
  focus: screen(() => import('@/focus/FocusTimerPage.tsx').then((m) => m.FocusTimerPage)),
  notes: screen(() => import('@/notes/NotesPage.tsx').then((m) => m.NotesPage)),
  wellness: screen(() => import('@/wellness/WellnessPage.tsx').then((m) => m.WellnessPage)),

  momentum: screen(() => import('@/momentum/page/MomentumPage.tsx').then((m) => m.MomentumPage)),
  habits: screen(() => import('@/habits/HabitsPage.tsx').then((m) => m.HabitsPage)),
  habit: screen(() => import('@/habits/HabitDetailsPage.tsx').then((m) => m.HabitDetailsPage)),
  grove: screen(() => import('@/grove/page/GrovePage.tsx').then((m) => m.GrovePage)),
  diary: screen(() => import('@/diary/DiaryPage.tsx').then((m) => m.DiaryPage)),
  profile: screen(() => import('@/profile/ProfilePage.tsx').then((m) => m.ProfilePage)),
  settings: screen(() => import('./settings/SettingsPage.tsx').then((m) => m.SettingsPage)),
  extensions: screen(() => import('./extensions/ExtensionsPage.tsx').then((m) => m.ExtensionsPage)),
}

export const rehearsedScreens: readonly ReactNode[] = Object.values(modules).map(({ element }) => element)

/** They bring the 3D toolkit along, which nobody should load who never visits them. */
const games = {
  garden: screen(() => import('@/garden/page/CozyGardenPage.tsx').then((m) => m.CozyGardenPage)),
  room: screen(() => import('@/garden/room/page/CozyRoomPage.tsx').then((m) => m.CozyRoomPage)),
}

/** One that comes once screens are drawn makes the browser lay out every word of them anew. */
function fetchFonts(): Promise<unknown> {
  const families = new Set([...document.fonts].map(({ family }) => family))
  return Promise.all([...families].map((family) => document.fonts.load(`1em "${family}"`)))
}

/** Fetches the screens one by one in quiet moments, so that a first visit opens as fast as any other. */
export function fetchScreensWhenIdle(onFetched: () => void): () => void {
  const waiting = Object.values(modules)
  let request = 0
  const fetchNext = () => {
    request = requestIdleCallback(() => {
      const next = waiting.shift()
      // Without a font, its words are drawn in the next one.
      if (!next) return void fetchFonts().then(onFetched, onFetched)
      // A screen that cannot be read says so when it is opened.
      next.fetch().then(fetchNext, () => undefined)
    })
  }
  let stopped = false
  // A browser that waits for the first screen's rows is idle, but not done with it.
  void firstPaint().then(() => stopped || fetchNext())
  return () => {
    stopped = true
    cancelIdleCallback(request)
  }
}

const screens: readonly RouteObject[] = [
  { index: true, element: <TodayPage /> },
  { path: 'tasks', element: modules.tasks.element },
  { path: 'goals', element: modules.goals.element },
  { path: 'goals/:id', element: modules.goal.element },
  { path: 'calendar', element: modules.calendar.element },
  { path: 'diary', element: modules.diary.element },
  { path: 'focus', element: modules.focus.element },
  { path: 'habits', element: modules.habits.element },
  { path: 'habits/:id', element: modules.habit.element },
  { path: 'notes', element: modules.notes.element },
  { path: 'wellness', element: modules.wellness.element },
  { path: 'settings', element: modules.settings.element },
  { path: 'profile', element: modules.profile.element },
  { path: 'extensions', element: modules.extensions.element },
  { path: 'grove', element: modules.grove.element },
  { path: 'grove/:userId', element: modules.grove.element },
  { path: 'momentum', element: modules.momentum.element },
  { path: 'momentum/room', element: games.room.element },
  { path: 'momentum/garden', element: games.garden.element },
]

export const appRoutes: RouteObject[] = [
  {
    path: '/',
    element: <AppLayout />,
    // A screen that fails takes nothing else along.
    children: screens.map((route) => ({ ...route, errorElement: <ScreenFailure /> })),
  },
]
