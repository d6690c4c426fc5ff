/*
 * Shows the ideas one at a time in a modal dialog, beginning at an index from the parent. The
 * parent decides whether it is open, while the position is local state that lasts as long as the
 * dialog is mounted. The buttons, the dots and the arrow keys all change that one index, and the
 * picture, the texts and the button labels follow from it.
 */
import { useEffect, useRef, useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { HabitIdeaArt } from './HabitIdeaArt.tsx'
import { habitIdeas } from './habitIdeas.ts'
import styles from './HabitIdeas.module.css'

type ReaderProps = {
  readonly isOpen: boolean
  /**
   * Must be a valid index of `habitIdeas`: it is used as it comes, and an idea that is undefined
   * would throw on render.
   */
  readonly start: number
  readonly onClose: () => void
  readonly onBuild?: () => void
}

/**
 * Unmounting on close drops the position, so the next opening begins at `start` again. The key
 * does the same if `start` changes while the dialog is open, because `useState` reads its argument
 * on mount alone.
 */
export const HabitIdeaReader = ({ isOpen, ...props }: ReaderProps) =>
  isOpen ? <OpenReader key={props.start} {...props} /> : null

/**
 * Without `onBuild` the button on the last idea simply closes the dialog.
 */
function OpenReader({ start, onClose, onBuild = onClose }: Omit<ReaderProps, 'isOpen'>) {
  const [shown, setShown] = useState(start)
  const main = useRef<HTMLButtonElement>(null)
  const idea = habitIdeas[shown]!
  const last = habitIdeas.length - 1

  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      // Other keys give undefined here and leave at the next line.
      const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
      // Combinations such as Alt+Left belong to the browser, where they may go back in the
      // history.
      if (!step || event.ctrlKey || event.altKey || event.metaKey) return
      event.preventDefault()
      // The updater form is needed because the effect does not run again when `shown` changes. At
      // the last index, 3, a step right gives min(3, 4) and stays at 3.
      setShown((index) => Math.min(last, Math.max(0, index + step)))
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [last])

  return (
    <Modal
      isOpen
      onClose={onClose}
      size="md"
      hideHeader
      ariaLabel="How habits work"
      initialFocus={main}
      footer={
        <>
          <Button variant="quiet" className={styles.close} onClick={onClose}>
            Close
          </Button>
          {shown > 0 && <Button onClick={() => setShown(shown - 1)}>Back</Button>}
          <Button
            ref={main}
            variant="primary"
            data-once
            onClick={() => {
              if (shown < last) setShown(shown + 1)
              else onBuild()
            }}
          >
            {shown < last ? 'Next' : 'Build a habit'}
          </Button>
        </>
      }
    >
      <article className={styles.reader} data-hue={idea.color}>
        <div className={styles.readerArt}>
          <HabitIdeaArt idea={idea} whole />
        </div>
        <p className={`caption ${styles.label}`}>
          Idea {shown + 1} of {habitIdeas.length}
        </p>
        <h2>{idea.title}</h2>
        <p className={styles.body}>{idea.body}</p>
        <p className={styles.tip}>{idea.tip}</p>
        <div className={styles.dots} role="tablist" aria-label="Ideas">
          {habitIdeas.map(({ id }, index) => (
            <button
              key={id}
              type="button"
              role="tab"
              aria-label={`Idea ${index + 1}`}
              aria-selected={index === shown}
              onClick={() => setShown(index)}
            />
          ))}
        </div>
      </article>
    </Modal>
  )
}
