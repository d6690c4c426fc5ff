import {
  lazy,
  memo,
  Suspense,
  useCallback,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  type RefObject,
} from 'react'
import { Outlet, useLocation, useNavigate } from 'react-router-dom'
import { useTimer } from '@/timer/timerStore.tsx'
import { isFirstStart, isQuietHours } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { ArrivalOverlay } from '@/today/arrival/ArrivalOverlay.tsx'
import { onboardingStore } from '@/today/onboardingStore.ts'
import { afterPaint } from '@/ui/page/afterPaint.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import styles from './AppLayout.module.css'
import { HeaderBar, type Notifications } from '../header/HeaderBar.tsx'
import { useFocusCheers } from './cheers.ts'
import { dueSoonTasks } from '../notices/dueSoon.ts'
import { HeldPage } from './HeldPage.tsx'
import { useAppShortcuts } from './useAppShortcuts.ts'
import { useBellMessages } from '../notices/useBellMessages.ts'
import { useGroveNotifications } from '../notices/useGroveNotifications.ts'
import { useNudges } from '../notices/useNudges.ts'
import { useKeyboardPlace } from './useKeyboardPlace.ts'
import { useRescueMode } from './useRescueMode.ts'
import { useSessionEnd } from './useSessionEnd.ts'
import { Sidebar } from '../sidebar/Sidebar.tsx'
import { useNarrowWindow } from './useNarrowWindow.ts'
import { useSharedGoalNotices } from '../notices/useSharedGoalNotices.ts'

const SessionEndView = lazy(() =>
  import('@/focus/end/SessionEndView.tsx').then((m) => ({ default: m.SessionEndView })),
)

const OnboardingGate = afterPaint(() =>
  import('../onboarding/OnboardingGate.tsx').then((m) => m.OnboardingGate),
)

type PageAreaProps = {
  readonly area: RefObject<HTMLElement | null>
  readonly onScrolled: (scrolled: boolean) => void
}

/** Memoised because the layout draws when the sidebar, a notice or the session changes. */
const PageArea = memo(function PageArea({ area, onScrolled }: PageAreaProps) {
  const isAway = useRef(false)
  const { pathname } = useLocation()
  // Asking the element itself would cost a layout at every change of screen.
  useLayoutEffect(() => {
    if (isAway.current) area.current?.scrollTo(0, 0)
  }, [pathname, area])
  useKeyboardPlace(area)

  return (
    <main
      ref={area}
      tabIndex={-1}
      className={styles.page}
      onScroll={({ target, currentTarget }) => {
        if (target !== currentTarget) return
        isAway.current = currentTarget.scrollTop > 0
        onScrolled(currentTarget.scrollTop > 4)
      }}
    >
      <HeldPage>
        <Outlet />
      </HeldPage>
    </main>
  )
})

function useNotifications(): {
  readonly notifications: Notifications
  readonly addMessage: ReturnType<typeof useBellMessages>['add']
} {
  const navigate = useNavigate()
  const { settings } = useSettings()
  const tasks = useTasks((value) => value.tasks)
  const isFocusing = useTimer(({ mode, sessionType }) => mode === 'running' && sessionType === 'focus')
  const now = useNow()
  const grove = useGroveNotifications()
  const { messages, add, dismiss, clear } = useBellMessages()
  const enabled = Boolean(settings.notificationsEnabled)
  const minutesAhead = settings.taskNotificationMinutes
  const calm = isFocusing || isQuietHours(settings.notifications.quiet, now)

  const dueSoon = useMemo(
    () => (enabled ? dueSoonTasks(tasks, now, minutesAhead) : []),
    [tasks, enabled, minutesAhead, now],
  )
  const notifications = useMemo(
    () => ({
      tasks: dueSoon,
      messages,
      enabled,
      onDismissMessage: dismiss,
      onClearMessages: clear,
      onOpenTasks: () => void navigate('/tasks'),
      onOpenSettings: () => void navigate('/settings?row=notif'),
      grove,
      calm,
    }),
    [dueSoon, messages, enabled, dismiss, clear, navigate, grove, calm],
  )
  return { notifications, addMessage: add }
}

/** The window that every screen stands in, and what goes on whichever screen is open. */
export function AppLayout() {
  const [drawerOpen, setDrawerOpen] = useState(false)
  const [scrolled, setScrolled] = useState(false)
  // A newcomer's first picture is the welcome, which comes a moment after the frame.
  const [isVeiled, setVeiled] = useState(() => isFirstStart() && onboardingStore.cached() === undefined)
  const isRescueMode = useRescueMode(() => setDrawerOpen(false))
  const { notifications, addMessage } = useNotifications()
  const { showOverlay, onFold, sessionChip } = useSessionEnd(addMessage)
  const cheers = useFocusCheers()
  const narrow = useNarrowWindow()
  const area = useRef<HTMLElement>(null)
  const { mode, pinned } = useSettings().settings.sidebar
  useAppShortcuts()
  useNudges(addMessage)
  useSharedGoalNotices()

  return (
    <div className={styles.frame}>
      {isVeiled && <div className={styles.veil} />}
      <OnboardingGate onDecided={() => setVeiled(false)} />
      <ArrivalOverlay />
      <button type="button" className={styles.skip} onClick={() => area.current?.focus()}>
        Skip to the page
      </button>
      <Sidebar drawerOpen={drawerOpen} onDrawerChange={setDrawerOpen} />
      <div
        className={`grow ${styles.column}`}
        data-wide-margins={(mode === 'auto' && !pinned && !narrow) || undefined}
      >
        <HeaderBar
          scrolled={scrolled}
          isRescueMode={isRescueMode}
          onOpenDrawer={useCallback(() => setDrawerOpen(true), [])}
          notifications={notifications}
          sessionChip={sessionChip}
          {...cheers}
        />
        <PageArea area={area} onScrolled={setScrolled} />
      </div>
      {showOverlay && (
        <Suspense fallback={null}>
          <SessionEndView variant="overlay" onFold={onFold} />
        </Suspense>
      )}
    </div>
  )
}
