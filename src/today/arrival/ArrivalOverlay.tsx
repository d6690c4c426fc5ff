import { lazy, Suspense } from 'react'
import { useArrival } from './useArrival.ts'
import { WelcomeBackChip } from './WelcomeBackChip.tsx'

const ArrivalScreen = lazy(() => import('./ArrivalScreen.tsx').then((m) => ({ default: m.ArrivalScreen })))

/** The first moment of the day in the main window, and a small greeting after hours away. */
export function ArrivalOverlay() {
  const { view, close, isWelcomedBack, dismissWelcome } = useArrival()
  return (
    <>
      {view && (
        <Suspense fallback={null}>
          <ArrivalScreen key={view.id} view={view} onClose={close} />
        </Suspense>
      )}
      {isWelcomedBack && <WelcomeBackChip onClose={dismissWelcome} />}
    </>
  )
}
