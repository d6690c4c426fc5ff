import { lazy, Suspense, useEffect, useState } from 'react'
import { firstPaint } from '@/ui/page/firstPaint.ts'
import { useReducedMotion } from '@/ui/page/useReducedMotion.ts'
import type { DayPhase } from '@/dates/dayPhase.ts'
import { ArrivalSky } from './ArrivalSky.tsx'
import { isArrivalDecided, useArrival } from './useArrival.ts'
import { WelcomeBackChip } from './WelcomeBackChip.tsx'

const fetchScreen = () => import('./ArrivalScreen.tsx').then((m) => ({ default: m.ArrivalScreen }))
const ArrivalScreen = lazy(fetchScreen)

/** The first moment of the day in the main window, and a small greeting after hours away. */
export function ArrivalOverlay() {
  const { view, close, isWelcomedBack, dismissWelcome } = useArrival()
  const isStill = useReducedMotion()
  // Fetched early, so that it comes before anybody has begun to work.
  useEffect(() => {
    if (!isArrivalDecided())
      void firstPaint()
        .then(fetchScreen)
        .catch(() => undefined)
  }, [])
  /** The sky fades over a page that can be used already. */
  const [fading, setFading] = useState<DayPhase | null>(null)

  const leave = () => {
    if (view && !isStill) setFading(view.phase)
    close()
  }
  return (
    <>
      {view && (
        <Suspense fallback={null}>
          <ArrivalScreen key={view.id} view={view} onClose={leave} />
        </Suspense>
      )}
      {!view && fading && <ArrivalSky phase={fading} onFaded={() => setFading(null)} />}
      {isWelcomedBack && <WelcomeBackChip onClose={dismissWelcome} />}
    </>
  )
}
