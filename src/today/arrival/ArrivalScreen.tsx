import { useEffect, useLayoutEffect, useRef, useState, type ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { useNavigate } from 'react-router-dom'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { useCloseWithCare } from '@/ui/dialogs/useCloseWithCare.ts'
import { comesByItself } from '@/ui/dialogs/secondPress.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { useOverlay } from '@/ui/dialogs/useOverlay.ts'
import { isTextField } from '@/ui/page/typingTarget.ts'
import { useReducedMotion } from '@/ui/page/useReducedMotion.ts'
import { ArrivalHeader } from './ArrivalHeader.tsx'
import styles from './ArrivalScreen.module.css'
import { ArrivalSky } from './ArrivalSky.tsx'
import { ArrivalTip } from './ArrivalTip.tsx'
import { ArrivalBegin } from './cards/ArrivalBegin.tsx'
import { ArrivalFreshStart } from './cards/ArrivalFreshStart.tsx'
import { ArrivalPlan } from './cards/ArrivalPlan.tsx'
import type { ArrivalCardProps } from './cards/cardProps.ts'
import { mainAction, pickRow } from './cards/cardKeys.ts'
import { EveningReview } from './cards/EveningReview.tsx'
import type { ArrivalView } from './useArrival.ts'

const breathMs = 3800
const stillBreathMs = 1600

/** Presses what the key stands for, so that a key and a click are the same. */
function pressFor({ key, repeat, target }: KeyboardEvent, screen: HTMLElement): boolean {
  if (key === 'Enter') {
    const control = target instanceof HTMLElement ? target.closest('button, a') : null
    if (control && !control.matches(pickRow.any)) return false
    // An Enter that is held down since the breath has not read the card.
    if (!repeat) screen.querySelector<HTMLElement>(mainAction.selector)?.click()
    return true
  }
  const row =
    /^[1-5]$/.test(key) && !isTextField(target) && screen.querySelector<HTMLElement>(pickRow.of(key))
  if (!row) return false
  if (!repeat) row.click()
  return true
}

function Card({ view, ...props }: ArrivalCardProps & { readonly view: ArrivalView }) {
  const [isPicking, setPicking] = useState(false)
  switch (view.mode) {
    case 'fresh':
      return isPicking ? (
        <ArrivalPlan limit={1} {...props} />
      ) : (
        <ArrivalFreshStart onPick={() => setPicking(true)} />
      )
    case 'plan':
      return <ArrivalPlan {...props} />
    case 'begin':
      return <ArrivalBegin {...props} />
    case 'close':
      return <EveningReview {...props} />
  }
}

function Breath() {
  return (
    <div className={styles.breath}>
      <h2>Take one slow breath.</h2>
      <p>Press any key to continue</p>
    </div>
  )
}

function Content({ isUnasked, children }: { readonly isUnasked: boolean; readonly children: ReactNode }) {
  const content = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => content.current?.focus({ preventScroll: true }), [])
  return (
    <div ref={isUnasked ? comesByItself : undefined} className={styles.scroller}>
      <div ref={content} tabIndex={-1} className={styles.content}>
        {children}
      </div>
    </div>
  )
}

/** One calm moment over the whole window: a breath, then one card. */
export function ArrivalScreen({
  view,
  onClose,
}: {
  readonly view: ArrivalView
  readonly onClose: () => void
}) {
  const navigate = useNavigate()
  const { breath } = useSettings().settings.startup
  const [isBreathing, setBreathing] = useState(breath)
  const [isCalled, setCalled] = useState(false)
  const callCard = () => {
    setCalled(true)
    setBreathing(false)
  }
  const isStill = useReducedMotion()
  const screen = useRef<HTMLDivElement>(null)
  const saving = useInFlight()
  const [words, setWords] = useState('')
  const goingTo = useRef<string>(undefined)
  const closeWithCare = useCloseWithCare(
    () => {
      onClose()
      if (goingTo.current) void navigate(goingTo.current)
    },
    view.preview ? null : words.trim(),
  )
  /** Away from the card, without its answer. */
  const leave = (route?: string) => {
    goingTo.current = route
    if (!saving.isBusy()) closeWithCare()
  }

  useEffect(() => {
    if (!isBreathing) return
    const timer = setTimeout(() => setBreathing(false), isStill ? stillBreathMs : breathMs)
    return () => clearTimeout(timer)
  }, [isBreathing, isStill])

  useLayoutEffect(() => {
    if (!view.preview) comesByItself(screen.current)
  }, [view.preview])
  useOverlay(screen, {
    onKeyFirst: (event) => {
      // A shortcut, or a key for one.
      if (event.ctrlKey || event.altKey || event.metaKey) return false
      if (event.key === 'Escape') leave()
      else if (isBreathing) callCard()
      else return pressFor(event, screen.current!)
      return true
    },
  })

  const leaveFor = (route: string, state?: object) => {
    onClose()
    void navigate(route, { state })
  }
  return createPortal(
    <div
      ref={screen}
      role="dialog"
      aria-modal="true"
      aria-label="Start of your day"
      tabIndex={-1}
      className={styles.screen}
      data-phase={view.phase}
      // Each card takes the last one's place, and its keys.
      data-once
      onPointerDown={callCard}
    >
      <ArrivalSky phase={view.phase} isBreathing={isBreathing} />
      <button type="button" className={`row hint ${styles.skip}`} onClick={() => leave()}>
        Skip <Kbd keys={['Esc']} />
      </button>
      {isBreathing ? (
        <Breath />
      ) : (
        <Content isUnasked={!isCalled}>
          <ArrivalHeader phase={view.phase} onProfile={() => leave('/profile')} />
          <Card
            view={view}
            preview={view.preview}
            saving={saving}
            words={words}
            onWords={setWords}
            onClose={onClose}
            leaveFor={leaveFor}
          />
          <ArrivalTip />
        </Content>
      )}
    </div>,
    document.body,
  )
}
