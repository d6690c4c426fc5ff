import { useRef, useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import styles from './SketchModal.module.css'
import { SketchCanvas } from './SketchCanvas.tsx'
import { parseStrokes, strokesToPng, type SketchStroke } from './strokes.ts'

export type SavedSketch = { readonly strokes: readonly SketchStroke[]; readonly png: string }

type SketchModalProps = {
  readonly isOpen: boolean
  readonly initialStrokes?: string
  readonly onClose: () => void
  /** Answers how to draw the saved block anew, which fails once the block is gone. */
  readonly onSave: (sketch: SavedSketch) => (sketch: SavedSketch) => void
}

export function SketchModal({ isOpen, ...props }: SketchModalProps) {
  return isOpen ? <OpenSketchModal {...props} /> : null
}

function OpenSketchModal({ initialStrokes = '[]', onClose, onSave }: Omit<SketchModalProps, 'isOpen'>) {
  const [strokes, setStrokes] = useState(() => parseStrokes(initialStrokes))
  const redraw = useRef<((sketch: SavedSketch) => void) | null>(null)
  const withPicture = (drawn: readonly SketchStroke[]) => ({ strokes: drawn, png: strokesToPng(drawn) })
  const change = (next: readonly SketchStroke[]) => {
    setStrokes(next)
    // The Undo of "Clear" outlives the dialog.
    redraw.current?.(withPicture(next))
  }
  return (
    <Modal
      isOpen
      title="Sketch"
      maxWidth={980}
      onClose={onClose}
      footer={
        <>
          <p className={`caption ${styles.tip}`}>Tip: a pen tablet draws with pressure. Ctrl+Z undoes.</p>
          <Button onClick={onClose}>Cancel</Button>
          <Button
            variant="primary"
            onClick={() => {
              redraw.current = onSave(withPicture(strokes))
            }}
          >
            Done
          </Button>
        </>
      }
    >
      <SketchCanvas autoFocus initialStrokes={initialStrokes} onChange={change} />
    </Modal>
  )
}
