import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useLocation, useNavigate } from 'react-router-dom'
import { setSidebarPeek } from '@/today/pageEvents.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { tryFocus } from '@/ui/dialogs/focusable.ts'
import { windowRoom, type Place } from '@/ui/menus/placement.ts'
import styles from './GuidedTour.module.css'
import { placeTourCard, type SpotRect } from './spotlight.ts'
import { tourSteps } from './tourSteps.ts'
import { useOverlay } from '@/ui/dialogs/useOverlay.ts'
import { useSpotlight } from './useSpotlight.ts'

const spotlightPadding = 6

/** Dims the window around the target. Without one it stays where it was and dims that place as well. */
function Spotlight({ rect }: { readonly rect: SpotRect | null }) {
  const [shape, setShape] = useState<SpotRect | null>(rect)
  if (rect && rect !== shape) setShape(rect)
  const { top, left, width, height } = shape ?? { top: 0, left: 0, width: 0, height: 0 }
  return (
    <div
      className={styles.spotlight}
      data-covered={rect ? undefined : ''}
      style={{
        top: top - spotlightPadding,
        left: left - spotlightPadding,
        width: width + 2 * spotlightPadding,
        height: height + 2 * spotlightPadding,
      }}
    />
  )
}

/** Seven stops through the application, each on its own screen. */
export function GuidedTour({ onClose }: { readonly onClose: (result: 'done' | 'skipped') => void }) {
  const navigate = useNavigate()
  const { pathname, search } = useLocation()
  const [start] = useState({ pathname, address: pathname + search })
  const [index, setIndex] = useState(0)
  const step = tourSteps[index]!
  const isLast = index === tourSteps.length - 1

  const { rect, ready } = useSpotlight(step, (route) => {
    const isElsewhere = pathname !== route
    if (isElsewhere) void navigate(route)
    return isElsewhere
  })

  const finish = (result: 'done' | 'skipped') => {
    if (result === 'done') void navigate('/')
    else if (pathname !== start.pathname) void navigate(start.address)
    onClose(result)
  }
  const next = () => (isLast ? finish('done') : setIndex(index + 1))
  const back = () => setIndex(Math.max(0, index - 1))

  const card = useRef<HTMLDivElement>(null)
  const primary = useRef<HTMLButtonElement>(null)
  useOverlay(card, {
    onKeyFirst: ({ key }) => {
      if (key === 'Escape') finish('skipped')
      else if (key === 'ArrowRight') next()
      else if (key === 'ArrowLeft') back()
      else return false
      return true
    },
  })

  const pointsAtSidebar = step.target === 'sidebar'
  useEffect(() => {
    if (!pointsAtSidebar) return
    setSidebarPeek(true)
    return () => setSidebarPeek(false)
  }, [pointsAtSidebar])

  const [place, setPlace] = useState<Place | null>(null)
  useLayoutEffect(() => {
    if (!ready || !card.current) return
    const size = { width: card.current.offsetWidth, height: card.current.offsetHeight }
    setPlace(placeTourCard(rect, size, step.side, windowRoom()))
  }, [ready, rect, step])
  useEffect(() => {
    if (ready) tryFocus(primary.current, { preventScroll: true })
  }, [ready, step])

  return createPortal(
    <div className={styles.tour}>
      <Spotlight rect={rect} />
      <div
        ref={card}
        role="dialog"
        aria-modal="true"
        aria-label="Quick tour"
        tabIndex={-1}
        className={styles.card}
        data-side={place?.side}
        data-placed={place ? '' : undefined}
        data-ready={ready || undefined}
        style={{ top: place?.top, left: place?.left }}
      >
        <div aria-live="polite">
          <p className={`caption ${styles.count}`}>
            {index + 1} of {tourSteps.length}
          </p>
          <h2>{step.title}</h2>
          <p className={styles.text}>{step.text}</p>
        </div>
        <footer className={`row ${styles.footer}`}>
          <button type="button" className={`hint ${styles.skip}`} onClick={() => finish('skipped')}>
            Skip tour
          </button>
          {index > 0 && (
            <Button size="sm" variant="quiet" onClick={back}>
              Back
            </Button>
          )}
          <Button ref={primary} size="sm" variant="primary" onClick={next}>
            {isLast ? 'Start my day' : 'Next'}
          </Button>
        </footer>
        <div aria-hidden className={styles.dots}>
          {tourSteps.map(({ id }, dot) => (
            <span key={id} data-state={dot === index ? 'current' : dot < index ? 'past' : undefined} />
          ))}
        </div>
      </div>
    </div>,
    document.body,
  )
}
