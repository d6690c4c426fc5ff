/*
 * Leads the user through the steps of a reveal in a modal dialog that is attached to the document
 * body. The step index and whether the crate is open decide what is drawn; the primary button and
 * clicks on the stage or backdrop open a closed crate or else move on, while Escape moves on in
 * any case. A passed step is handed to `onPersist` before the place changes or `onDone` is called.
 * Crates that nobody opens do so after a wait. Under reduced motion one summary takes the place of
 * the steps, and closing it passes them all.
 */
import { useEffect, useRef, useState, type MouseEvent } from 'react'
import { createPortal } from 'react-dom'
import { prefersReducedMotion } from '@/garden/shell/prefersReducedMotion.ts'
import { playCue } from '@/sound/cues.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { comesByItself } from '@/ui/dialogs/secondPress.ts'
import { useOverlay } from '@/ui/dialogs/useOverlay.ts'
import type { RewardsState } from '@/rewards/rewardService.ts'
import type { RevealBeat } from './planReveal.ts'
import { RevealDots } from './RevealDots.tsx'
import styles from './SinceLastTimeReveal.module.css'
import { RevealStep } from './steps/RevealStep.tsx'

type SinceLastTimeRevealProps = {
  readonly beats: readonly RevealBeat[]
  readonly state: RewardsState
  /** Called once for each step that the user has passed. */
  readonly onPersist: (beat: RevealBeat) => void
  /**
   * The dialog does not hide itself: after the last step it stays until the parent takes it away.
   */
  readonly onDone: () => void
}

/**
 * Typed over all step types, so a new type does not compile until it has a heading.
 */
const kickers: Readonly<Record<RevealBeat['type'], string>> = {
  streak: 'Your streak',
  xp: 'Your XP',
  badge: 'New for your collection',
  more: 'More for your collection',
  summary: 'Since last time',
}

const crateWaitsMs = 1100
/**
 * Time between the cue of the opening crate and that of the card.
 */
const cardComesMs = 520

/**
 * Looks upwards from the target, so that a click on something inside a button counts as one on the
 * button.
 */
const isOnButton = (event: MouseEvent): boolean => (event.target as Element).closest('button') !== null

export function SinceLastTimeReveal({ beats, state, onPersist, onDone }: SinceLastTimeRevealProps) {
  // Read once at mounting, so a preference that changes midway cannot swap the steps for the
  // summary.
  const [isCalm] = useState(prefersReducedMotion)
  // Both values change in one update: the next step starts with a closed crate and is never drawn
  // as opened first.
  const [{ index, isOpened }, setPlace] = useState({ index: 0, isOpened: false })
  // Indexes of the steps already reported. With step 0 passed out of three, skipping goes over all
  // of them but reports only 1 and 2.
  const persisted = useRef(new Set<number>())
  const box = useRef<HTMLDivElement>(null)
  const primary = useRef<HTMLButtonElement>(null)
  // Remembers where the press began, so that dragging from inside the box onto the backdrop does
  // not move on.
  const pressedBackdrop = useRef(false)

  const beat: RevealBeat | undefined = isCalm ? { type: 'summary' } : beats[index]
  const isLast = isCalm || index === beats.length - 1
  const isClosedCrate = beat?.type === 'badge' && !isOpened

  const persist = (at: number) => {
    const passed = beats[at]
    if (!passed || persisted.current.has(at)) return
    persisted.current.add(at)
    onPersist(passed)
  }
  const skipAll = () => {
    beats.forEach((_, at) => persist(at))
    onDone()
  }
  const next = () => {
    if (isCalm) return skipAll()
    persist(index)
    if (isLast) onDone()
    else setPlace({ index: index + 1, isOpened: false })
  }
  const openCrate = () => setPlace({ index, isOpened: true })
  // The second half of a double click must not pass over what the first has brought.
  const advance = ({ detail }: MouseEvent) => {
    // `detail` counts the clicks of a series: 1 for a single click, 2 for the second of a double.
    // A button pressed by keyboard gives 0 and passes.
    if (detail > 1) return
    if (isClosedCrate) openCrate()
    else next()
  }

  useOverlay(box, {
    onKeyFirst: ({ key, repeat }) => {
      // A held key moves on once only; its repeats are still claimed as handled by the return
      // value below.
      if (key === 'Escape' && !repeat) next()
      return key === 'Escape'
    },
  })
  // Brings the focus back to the primary button at each change. "Skip all" disappears on the last
  // step, and focus resting on it would be lost.
  useEffect(() => primary.current?.focus({ preventScroll: true }), [index, isOpened])

  useEffect(() => {
    if (!isClosedCrate) return
    const timer = setTimeout(() => {
      setPlace({ index, isOpened: true })
      // A press on "Open" must not pass over what it would have shown.
      comesByItself(box.current)
    }, crateWaitsMs)
    // Opening or leaving the crate first cancels the wait. The index is a dependency because
    // Escape can lead from one closed crate to the next, which needs a full wait of its own.
    return () => clearTimeout(timer)
  }, [isClosedCrate, index])

  useEffect(() => {
    if (!isOpened) return
    playCue('chestOpen')
    const timer = setTimeout(() => playCue('cardReveal'), cardComesMs)
    // Moving on before the card has come silences its cue.
    return () => clearTimeout(timer)
  }, [isOpened])

  if (!beat) return null
  return createPortal(
    <div
      ref={comesByItself}
      className={`centred ${styles.backdrop}`}
      onMouseDown={(event) => (pressedBackdrop.current = event.target === event.currentTarget)}
      onClick={(event) => {
        if (pressedBackdrop.current && event.target === event.currentTarget) advance(event)
      }}
    >
      <div
        ref={box}
        role="dialog"
        aria-modal="true"
        aria-label="Since last time"
        tabIndex={-1}
        className={styles.box}
      >
        <header className={`row ${styles.head}`}>
          <p>{kickers[beat.type]}</p>
          {!isCalm && beats.length > 1 && <RevealDots count={beats.length} current={index} />}
        </header>
        <div className={`centred ${styles.stage}`} onClick={(event) => isOnButton(event) || advance(event)}>
          <RevealStep key={index} beat={beat} beats={beats} state={state} isOpened={isOpened} />
        </div>
        <p className="visually-hidden" aria-live="polite">
          {beat.type === 'badge' && isOpened && `Badge unlocked: ${beat.badge.name}. ${beat.badge.desc}`}
        </p>
        <footer className={`row ${styles.foot}`}>
          {!isLast && (
            <Button variant="quiet" onClick={skipAll}>
              Skip all
            </Button>
          )}
          <Button ref={primary} variant="primary" size="lg" onClick={advance}>
            {isClosedCrate ? 'Open' : isLast ? 'Done' : 'Continue'}
          </Button>
        </footer>
      </div>
    </div>,
    document.body,
  )
}
