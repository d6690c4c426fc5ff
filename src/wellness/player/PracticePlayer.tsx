/*
 * Plays one practice in a dialog over the page, from the first step to the closing screen. Breaths
 * and timed steps follow the countdown of `usePracticeRun`, paced steps follow the user's clicks,
 * and gratitude is a form. The first three end in `finish`, which fixes the seconds taken and
 * brings up the closing screen, whose button calls `onDone`. The gratitude form skips that screen
 * and calls `onDone` itself. Leaving early goes through `close` and reports no seconds.
 */
import { useEffect, useId, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { playCue } from '@/sound/cues.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Check, ChevronRight, Pause, Play, X } from '@/ui/icons/icons.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { useCloseWithCare } from '@/ui/dialogs/useCloseWithCare.ts'
import { useOverlay } from '@/ui/dialogs/useOverlay.ts'
import { pauseReading } from '../articles/reader/readAloud.ts'
import { practiceSeconds, type Practice, type PracticeStep } from '../practices/practices.ts'
import { BreathingCircle } from './BreathingCircle.tsx'
import { GratitudeForm, type Gratitude } from './GratitudeForm.tsx'
import styles from './PracticePlayer.module.css'
import { elapsedSeconds } from './practiceRun.ts'
import { usePracticeRun } from './usePracticeRun.ts'
import { useSecondsOpen } from './useSecondsOpen.ts'

export type { Gratitude } from './GratitudeForm.tsx'

export type PracticePlayerProps = {
  readonly practice: Practice
  /** The user left; nothing counts. */
  readonly onClose: () => void
  /**
   * `extra` comes with the gratitude practice alone.
   */
  readonly onDone: (seconds: number, extra?: Gratitude) => unknown
  readonly sound?: boolean
  readonly canSaveGratitude: boolean
}

/**
 * The key gives each new text a fresh picture element. The paragraph stays the same element
 * throughout, which a live region needs for its changes to be read out.
 */
function StepCard({ step, hint }: { readonly step: PracticeStep; readonly hint: string }) {
  return (
    <>
      <span key={step.text} className={`centred ${styles.picture}`}>
        <EmojiIcon e={step.emoji} size={44} strokeWidth={1.5} />
      </span>
      <p className={`name ${styles.words}`} aria-live="polite">
        {step.text}
      </p>
      <p className={styles.quiet}>{hint}</p>
    </>
  )
}

/**
 * Needs at least one step. The index moves on only while a later step exists, so `steps[index]` is
 * there on each render.
 */
function PacedSteps({
  steps,
  onFinish,
}: {
  readonly steps: readonly PracticeStep[]
  readonly onFinish: () => void
}) {
  const [index, setIndex] = useState(0)
  const isLast = index === steps.length - 1
  const next = useRef<HTMLButtonElement>(null)
  // Puts the focus on the button once. The same button stays from step to step, so the keyboard
  // can go on without looking for it again.
  useEffect(() => next.current?.focus(), [])
  return (
    <>
      <StepCard step={steps[index]!} hint="Take your time. Say them out loud or in your head." />
      <Button
        ref={next}
        variant="primary"
        size="lg"
        iconAfter={ChevronRight}
        data-once
        onClick={() => {
          if (isLast) onFinish()
          else setIndex(index + 1)
        }}
      >
        {isLast ? 'Done' : 'Next'}
      </Button>
    </>
  )
}

function Finished({ onDone }: { readonly onDone: () => void }) {
  const back = useRef<HTMLButtonElement>(null)
  // The control that had the focus may have gone with the last step, so it is moved to the one
  // button of this screen.
  useEffect(() => back.current?.focus(), [])
  return (
    <>
      <span className={`centred ${styles.picture}`}>
        <Check size={44} strokeWidth={1.75} />
      </span>
      <h3>Nicely done.</h3>
      <p>Notice how you feel now, even if it&apos;s only a little different.</p>
      <Button ref={back} variant="primary" size="lg" onClick={onDone}>
        Back to my day
      </Button>
    </>
  )
}

/** Runs one practice over the whole window. */
export function PracticePlayer({
  practice,
  onClose,
  onDone,
  sound = true,
  canSaveGratitude,
}: PracticePlayerProps) {
  const titleId = useId()
  const screen = useRef<HTMLDivElement>(null)
  const field = useRef<HTMLInputElement>(null)
  // Kept here and not in the form, because closing has to know about text that would be lost.
  const [goodThing, setGoodThing] = useState('')
  const close = useCloseWithCare(onClose, goodThing)
  const secondsOpen = useSecondsOpen()
  /** Seconds that the finished practice took; the screen that says so may stay open for long. */
  const [taken, setTaken] = useState<number | null>(null)

  // A practice clicked through so fast that the count rounds to 0 is given its usual length, so a
  // finished one does not report zero seconds.
  const secondsSoFar = () => secondsOpen() || practiceSeconds(practice)
  const finish = () => setTaken(secondsSoFar())
  const ring = () => sound && playCue('tone')

  // Called for each new timed step and at the end of a run. Both sound the cue, but only the end
  // fixes the seconds.
  const { items, run, isPaused, togglePause } = usePracticeRun(practice, (isFinished) => {
    ring()
    if (isFinished) finish()
  })
  // Undefined for practices without a countdown. In a breath, the scale of the item before is
  // where the circle starts; the first phase has none before it and falls back to the circle's own
  // default.
  const item = items[run.index]
  const isTimed = items.length > 0
  // Not the same as `run.isFinished`, which stays false for paced steps because they have no run.
  const isFinished = taken !== null

  useOverlay(screen, {
    onKeyFirst: ({ key, repeat }) => {
      // Without a running count, Space is left alone, so it can type a space in the gratitude
      // field or press the focused button.
      if (key !== ' ' || !isTimed || isFinished) return false
      // A held key sends repeats. They are still claimed, but must not flip the pause back and
      // forth.
      if (!repeat) togglePause()
      return true
    },
    onEscape: close,
  })
  // Once, on opening: an article being read aloud is paused so that it does not talk over the
  // practice. The field exists for gratitude alone, hence the `?.`.
  useEffect(() => {
    pauseReading()
    field.current?.focus()
  }, [])

  return createPortal(
    <div
      ref={screen}
      role="dialog"
      aria-modal="true"
      aria-labelledby={titleId}
      tabIndex={-1}
      className={styles.player}
      data-own-keys
      data-hue={practice.color}
    >
      <IconButton label="Close" icon={X} size="lg" tooltip={false} className={styles.close} onClick={close} />
      <h2 id={titleId} className={`row ${styles.title}`}>
        <EmojiIcon e={practice.emoji} size={18} />
        {practice.title}
      </h2>

      <div className={`row ${styles.stage}`}>
        {isFinished && <Finished onDone={() => onDone(taken)} />}
        {!isFinished && practice.type === 'breath' && item && (
          <>
            <BreathingCircle
              phase={run.index}
              from={items[run.index - 1]?.scale}
              to={item.scale}
              length={item.s}
              left={run.left}
              isPaused={isPaused}
            />
            <p className={`name ${styles.words}`} aria-live="polite">
              {item.text}
            </p>
            <p className={styles.quiet}>
              Round {item.cycle} of {practice.cycles}
            </p>
          </>
        )}
        {!isFinished && practice.type === 'steps' && (
          <StepCard
            step={practice.steps[run.index]!}
            hint={`${run.left}s · step ${run.index + 1} of ${items.length}`}
          />
        )}
        {!isFinished && practice.type === 'paced' && (
          <PacedSteps
            steps={practice.steps}
            onFinish={() => {
              // Paced steps have no countdown to report their end, so the cue and the seconds are
              // seen to here.
              ring()
              finish()
            }}
          />
        )}
        {practice.type === 'gratitude' && (
          <GratitudeForm
            canSave={canSaveGratitude}
            fieldRef={field}
            text={goodThing}
            onText={setGoodThing}
            onKeep={(gratitude) => onDone(secondsSoFar(), gratitude)}
          />
        )}
      </div>

      {!isFinished && (
        <footer className={styles.footer}>
          {isTimed && (
            <>
              <ProgressBar
                label="Practice"
                className={styles.progress}
                hue={practice.color}
                value={elapsedSeconds(items, run)}
                max={practiceSeconds(practice)}
              />
              <Button variant="quiet" icon={isPaused ? Play : Pause} onClick={togglePause}>
                {isPaused ? 'Resume' : 'Pause'}
              </Button>
            </>
          )}
          <p className={`hint ${styles.why}`}>{practice.why}</p>
        </footer>
      )}
    </div>,
    document.body,
  )
}
