import { useStaysHere } from '@/account/accountStore.tsx'
import { useEffect, useRef, useState, type PointerEvent } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Slider } from '@/ui/controls/Slider.tsx'
import { readPicture } from '@/ui/controls/readPicture.ts'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import { Upload } from '@/ui/icons/icons.tsx'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import {
  drawSticker,
  photoShapes,
  STICKER_MAKER_SIZE,
  type PhotoShape,
  type PhotoView,
} from './stickerDrawing.ts'
import styles from './StickerMaker.module.css'

type StickerMakerProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  /** Takes the finished picture as a PNG data address; answers false when it could not be kept. */
  readonly onSave: (src: string) => Promise<boolean>
}

const shapeOptions = photoShapes.map((shape) => ({
  value: shape,
  label: shape[0]!.toUpperCase() + shape.slice(1),
}))
const asItIs: PhotoView = { zoom: 1, x: 0, y: 0 }

function DropZone({ onFile }: { readonly onFile: (file: File | undefined) => void }) {
  const staysHere = useStaysHere()
  return (
    <label
      className={`centred ${styles.drop}`}
      onDragOver={(event) => event.preventDefault()}
      onDrop={(event) => {
        event.preventDefault()
        onFile(event.dataTransfer.files[0])
      }}
    >
      <input
        type="file"
        accept="image/*"
        onChange={({ currentTarget }) => {
          const [file] = currentTarget.files ?? []
          // So that the same file can be chosen again.
          currentTarget.value = ''
          onFile(file)
        }}
      />
      <Upload size={24} />
      <b>Choose a photo</b>
      <span>or drop one here.{staysHere && ' It stays on this computer.'}</span>
    </label>
  )
}

type StageProps = {
  readonly photo: HTMLImageElement
  readonly shape: PhotoShape
  readonly view: PhotoView
  readonly onView: (view: PhotoView) => void
}

function Stage({ photo, shape, view, onView }: StageProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const drag = useRef<{ readonly left: number; readonly top: number; readonly view: PhotoView } | null>(null)
  useEffect(() => {
    if (canvas.current) drawSticker(canvas.current, photo, shape, view)
  }, [photo, shape, view])
  const onPointerMove = ({ clientX, clientY }: PointerEvent) => {
    const from = drag.current
    if (from) onView({ ...view, x: from.view.x + clientX - from.left, y: from.view.y + clientY - from.top })
  }
  return (
    <canvas
      ref={canvas}
      width={STICKER_MAKER_SIZE}
      height={STICKER_MAKER_SIZE}
      className={styles.stage}
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId)
        drag.current = { left: event.clientX, top: event.clientY, view }
      }}
      onPointerMove={onPointerMove}
      onLostPointerCapture={() => {
        drag.current = null
      }}
    />
  )
}

function Maker({ onClose, onSave }: Omit<StickerMakerProps, 'isOpen'>) {
  const [photo, setPhoto] = useState<HTMLImageElement | null>(null)
  const [shape, setShape] = useState<PhotoShape>('circle')
  const [view, setView] = useState(asItIs)

  const choose = (file: File | undefined) => {
    if (!file) return
    readPicture(file).then(
      (picture) => {
        setPhoto(picture)
        setView(asItIs)
      },
      ({ message }: Error) => toastSink()?.(message, 'info'),
    )
  }
  const save = () => {
    if (!photo) return false
    const canvas = document.createElement('canvas')
    canvas.width = STICKER_MAKER_SIZE
    canvas.height = STICKER_MAKER_SIZE
    drawSticker(canvas, photo, shape, view)
    return onSave(canvas.toDataURL('image/png'))
  }

  return (
    <SavingDialog
      isOpen
      title="Make a sticker"
      maxWidth={520}
      holds={photo && [shape, view]}
      canSave={photo !== null}
      saveLabel="Save sticker"
      aside={
        photo && (
          <Button variant="quiet" onClick={() => setPhoto(null)}>
            Other photo
          </Button>
        )
      }
      onSave={save}
      onClose={onClose}
    >
      {photo ? (
        <div className={styles.maker}>
          <Stage photo={photo} shape={shape} view={view} onView={setView} />
          <p className="hint">Drag the photo to choose what&apos;s inside the shape.</p>
          <Segmented label="Shape" value={shape} options={shapeOptions} onChange={setShape} />
          <Slider
            label="Zoom"
            min={1}
            max={3}
            step={0.05}
            value={view.zoom}
            onChange={(zoom) => setView({ ...view, zoom })}
          />
        </div>
      ) : (
        <DropZone onFile={choose} />
      )}
    </SavingDialog>
  )
}

/** Begins anew each time it opens. */
export const StickerMaker = ({ isOpen, ...props }: StickerMakerProps) =>
  isOpen ? <Maker {...props} /> : null
