/*
 * Walks the reader through a list of hints, one at a time, with a way to skip the rest. Storage is
 * asked once, on mount, whether the hints were already seen; after that local state decides, and
 * finishing writes the mark back. Skip and the last button take the same path, so `onFinish` can't
 * tell them apart.
 */
import { useId, useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { rememberCoached, wasCoached, type CoachStep } from './coachSteps.ts'
import styles from './CoachMarks.module.css'

type CoachMarksProps = {
  /** Once finished or skipped, the hints of this name don't come back. */
  readonly id: string
  readonly steps: readonly CoachStep[]
  readonly onFinish?: () => void
}

export function CoachMarks({ id, steps, onFinish }: CoachMarksProps) {
  const [isDone, setIsDone] = useState(() => wasCoached(id))
  const [index, setIndex] = useState(0)
  const textId = useId()
  const step = steps[index]
  // An empty list also shows nothing, and `onFinish` is then never called.
  if (isDone || !step) return null

  const isLast = index === steps.length - 1
  const finish = () => {
    rememberCoached(id)
    setIsDone(true)
    onFinish?.()
  }
  return (
    <div role="dialog" aria-label="Quick tour" aria-describedby={textId} className={styles.box}>
      <div id={textId} aria-live="polite">
        <h2>{step.title}</h2>
        <p>{step.body}</p>
      </div>
      <footer className="row">
        <span className="caption">
          {index + 1} of {steps.length}
        </span>
        <Button size="sm" variant="quiet" onClick={finish}>
          Skip
        </Button>
        <Button size="sm" variant="primary" onClick={isLast ? finish : () => setIndex(index + 1)}>
          {isLast ? 'Got it' : 'Next'}
        </Button>
      </footer>
    </div>
  )
}
