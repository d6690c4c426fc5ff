import { lazy, Suspense, type ComponentType, type ReactNode } from 'react'
import type { RouteObject } from 'react-router-dom'
import { AppLayout } from './AppLayout.tsx'
import { ComingLater } from './ComingLater.tsx'
import { PageFallback } from './PageFallback.tsx'
import { ScreenFailure } from './ScreenFailure.tsx'

/** Wraps a screen in its own loading boundary; its module is fetched when the route is first drawn. */
function screen(load: () => Promise<{ default: ComponentType }>): ReactNode {
  const Screen = lazy(load)
  return (
    <Suspense fallback={<PageFallback />}>
      <Screen />
    </Suspense>
  )
}

const tasks = () => import('@/tasks/TasksPage.tsx').then((m) => ({ default: m.TasksPage }))
const calendar = () => import('@/calendar/CalendarPage.tsx').then((m) => ({ default: m.CalendarPage }))
const settings = () => import('@/settings/SettingsPage.tsx').then((m) => ({ default: m.SettingsPage }))
const extensions = () =>
  import('./extensions/ExtensionsPage.tsx').then((m) => ({ default: m.ExtensionsPage }))

const screens: readonly RouteObject[] = [
  { index: true, element: <ComingLater id="today" /> },
  { path: 'tasks', element: screen(tasks) },
  { path: 'goals', element: <ComingLater id="goals" /> },
  { path: 'goals/:id', element: <ComingLater id="goals" /> },
  { path: 'calendar', element: screen(calendar) },
  { path: 'diary', element: <ComingLater id="diary" /> },
  { path: 'focus', element: <ComingLater id="focus" /> },
  { path: 'habits', element: <ComingLater id="habits" /> },
  { path: 'habits/:id', element: <ComingLater id="habits" /> },
  { path: 'notes', element: <ComingLater id="notes" /> },
  { path: 'wellness', element: <ComingLater id="wellness" /> },
  { path: 'settings', element: screen(settings) },
  { path: 'profile', element: <ComingLater id="profile" /> },
  { path: 'extensions', element: screen(extensions) },
  { path: 'grove', element: <ComingLater id="grove" /> },
  { path: 'grove/:userId', element: <ComingLater id="grove" /> },
  { path: 'momentum', element: <ComingLater id="momentum" /> },
  { path: 'momentum/room', element: <ComingLater id="momentum" /> },
  { path: 'momentum/garden', element: <ComingLater id="momentum" /> },
]

export const appRoutes: RouteObject[] = [
  {
    path: '/',
    element: <AppLayout />,
    // A screen that fails takes nothing else along.
    children: screens.map((route) => ({ ...route, errorElement: <ScreenFailure /> })),
  },
]
