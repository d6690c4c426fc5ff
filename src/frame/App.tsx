import { useEffect, useState, type ReactNode } from 'react'
import { createHashRouter, Outlet, RouterProvider, type RouteObject } from 'react-router-dom'
import { AccountProvider } from '@/account/AccountProvider.tsx'
import { TimerProvider } from '@/timer/timerStore.tsx'
import { TimerStateBridge } from '@/timer/TimerStateBridge.tsx'
import { GoalsProvider } from '@/goals/goalsStore.tsx'
import { GroveProvider } from '@/friends/GroveProvider.tsx'
import { HabitsProvider } from '@/habits/habitsStore.tsx'
import { RewardsProvider } from '@/rewards/RewardsProvider.tsx'
import { ProfileProvider } from '@/settings/profile.tsx'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { ThemeProvider } from '@/settings/theme.tsx'
import { prepareCues } from '@/sound/cues.ts'
import { TasksProvider } from '@/tasks/tasksStore.tsx'
import { CelebrationProvider } from '@/ui/celebrations/celebrations.tsx'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { useSessionEndOpen } from '@/ui/dialogs/overlayFlags.ts'
import { afterPaint } from '@/ui/page/afterPaint.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { LocalUserProvider } from './localUser.tsx'
import { CaptureHotkeySync, MiniModeReturn, NoticeRoutes } from './mainWindowLinks.tsx'
import { appRoutes, fetchScreensWhenIdle, rehearsedScreens } from './routes.tsx'
import { Rehearsal } from './screens/Rehearsal.tsx'
import { ScreenFailure } from './screens/ScreenFailure.tsx'
import { UnsavedWords } from './UnsavedWords.tsx'

const Companions = afterPaint(() => import('./Companions.tsx').then((m) => m.Companions))

/** Everything that needs the router but belongs to no screen stands beside the screens. */
function Root() {
  const [areFetched, setFetched] = useState(false)
  useEffect(() => fetchScreensWhenIdle(() => setFetched(true)), [])
  useEffect(prepareCues, [])
  return (
    <>
      <MiniModeReturn />
      <NoticeRoutes />
      <UnsavedWords />
      <Companions />
      {areFetched && <Rehearsal screens={rehearsedScreens} />}
      <Outlet />
    </>
  )
}

const rooted: RouteObject[] = [{ element: <Root />, errorElement: <ScreenFailure />, children: appRoutes }]

/** Celebration cards wait until the end view of a focus session is put away. */
function Celebrations({ children }: { readonly children: ReactNode }) {
  return <CelebrationProvider hold={useSessionEndOpen()}>{children}</CelebrationProvider>
}

/** The order is part of the design: each provider may use every provider outside it. */
export function App() {
  const [router] = useState(() => createHashRouter(rooted))
  return (
    <ThemeProvider>
      <SettingsProvider>
        <TimerProvider>
          <TimerStateBridge />
          <CaptureHotkeySync />
          <ProfileProvider>
            <GoalsProvider>
              <ToastProvider>
                <ConfirmProvider>
                  <Celebrations>
                    <AccountProvider>
                      <GroveProvider>
                        <LocalUserProvider>
                          <TasksProvider>
                            <HabitsProvider>
                              <RewardsProvider>
                                <RouterProvider router={router} useTransitions={false} />
                              </RewardsProvider>
                            </HabitsProvider>
                          </TasksProvider>
                        </LocalUserProvider>
                      </GroveProvider>
                    </AccountProvider>
                  </Celebrations>
                </ConfirmProvider>
              </ToastProvider>
            </GoalsProvider>
          </ProfileProvider>
        </TimerProvider>
      </SettingsProvider>
    </ThemeProvider>
  )
}
