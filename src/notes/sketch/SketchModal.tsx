import { useRef, useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useCloseWithCare } from '@/ui/dialogs/useCloseWithCare.ts'
import styles from './SketchModal.module.css'
import { SketchCanvas } from './SketchCanvas.tsx'
import { parseStrokes, withPicture, type SavedSketch, type SketchStroke } from './strokes.ts'

type SketchModalProps = {
  readonly isOpen: boolean
  readonly initialStrokes?: string
  /** After every change, while the drawing is under way. */
  readonly onDraw: (strokes: readonly SketchStroke[]) => void
  /** Closed without "Done": the drawing is given up. */
  readonly onClose: () => void
  /** Answers how to draw the saved block anew, which fails once the block is gone. */
  readonly onSave: (sketch: SavedSketch) => (sketch: SavedSketch) => void
}

export function SketchModal({ isOpen, ...props }: SketchModalProps) {
  return isOpen ? <OpenSketchModal {...props} /> : null
}

function OpenSketchModal({
  initialStrokes = '[]',
  onDraw,
  onClose,
  onSave,
}: Omit<SketchModalProps, 'isOpen'>) {
  const [strokes, setStrokes] = useState(() => parseStrokes(initialStrokes))
  /** The Undo of "Clear" outlives the dialog, and must not bring back what was given up. */
  const keep = useRef(onDraw)
  const change = (next: readonly SketchStroke[]) => {
    setStrokes(next)
    keep.current(next)
  }
  const close = useCloseWithCare(() => {
    keep.current = () => {
      throw new Error('The drawing was given up.')
    }
    onClose()
  }, strokes)
  const save = () => {
    const redraw = onSave(withPicture(strokes))
    keep.current = (next) => redraw(withPicture(next))
  }
  return (
    <Modal
      isOpen
      title="Sketch"
      maxWidth={980}
      onClose={close}
      footer={
        <>
          <p className={`caption ${styles.tip}`}>Tip: a pen tablet draws with pressure. Ctrl+Z undoes.</p>
          <Button onClick={close}>Cancel</Button>
          <Button variant="primary" onClick={save}>
            Done
          </Button>
        </>
      }
    >
      <SketchCanvas autoFocus initialStrokes={initialStrokes} onChange={change} />
    </Modal>
  )
}
