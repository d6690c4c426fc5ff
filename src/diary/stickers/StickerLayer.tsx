import { useEffect, useLayoutEffect, useRef, useState, type PointerEvent } from 'react'
import { topLayer } from '@/ui/dialogs/dialogLayers.ts'
import { RotateCw, X } from '@/ui/icons/icons.tsx'
import { isTypingTarget } from '@/ui/page/typingTarget.ts'
import { useLatest } from '@/ui/page/useLatest.ts'
import type { StickerPlacement } from '../diaryEntry.ts'
import type { Sticker } from '../diaryService.ts'
import { depthOf, dragged, type DragMode, type StickerDrag } from './placement.ts'
import { StickerPicture } from './StickerPicture.tsx'
import { useSeeThrough } from './useSeeThrough.ts'
import styles from './StickerLayer.module.css'

type StickerLayerProps = {
  readonly placements: readonly StickerPlacement[]
  readonly photos: readonly Sticker[]
  /** Once a sticker has arrived. */
  readonly onChange: (placements: readonly StickerPlacement[]) => void
  /** Offers an Undo of its own: the layer goes with its last sticker. */
  readonly onRemove: (placement: StickerPlacement) => void
}

const howTo = 'Drag to move. Corner to resize, top dot to rotate. Delete to remove.'

export function StickerLayer({ placements: saved, photos, onChange, onRemove }: StickerLayerProps) {
  const layer = useRef<HTMLDivElement>(null)
  const drag = useRef<(StickerDrag & { readonly moved?: StickerPlacement }) | null>(null)
  const [selected, setSelected] = useState<string | null>(null)
  const [moved, setMoved] = useState<StickerPlacement | null>(null)
  const placements = moved ? saved.map((placement) => (placement.id === moved.id ? moved : placement)) : saved

  // The page reaches down to its lowest sticker, however short the text is or becomes. It never shrinks under a drag.
  const depth = depthOf([...saved, ...placements])
  useLayoutEffect(() => {
    const page = layer.current?.parentElement?.style
    page?.setProperty('min-height', `${depth}px`)
    return () => void page?.removeProperty('min-height')
  }, [depth])

  useSeeThrough(layer)

  const remove = (placement: StickerPlacement) => {
    setSelected(null)
    onRemove(placement)
  }

  const latest = useLatest({ placements, selected, remove })
  useEffect(() => {
    const onMouseDown = ({ target }: MouseEvent) => {
      if (!(target instanceof Element && target.closest('[data-sticker]'))) setSelected(null)
    }
    const onKeyDown = (event: KeyboardEvent) => {
      const now = latest.current
      const placement = now.placements.find(({ id }) => id === now.selected)
      if (!placement || event.defaultPrevented || topLayer()) return
      if (event.key === 'Escape') setSelected(null)
      else if (['Delete', 'Backspace'].includes(event.key) && !isTypingTarget(event.target)) {
        event.preventDefault()
        now.remove(placement)
      }
    }
    window.addEventListener('mousedown', onMouseDown)
    window.addEventListener('keydown', onKeyDown)
    return () => {
      window.removeEventListener('mousedown', onMouseDown)
      window.removeEventListener('keydown', onKeyDown)
    }
  }, [latest])

  const startDrag = (mode: DragMode, placement: StickerPlacement) => (event: PointerEvent<HTMLElement>) => {
    if (event.button !== 0 || !layer.current) return
    event.preventDefault()
    event.stopPropagation()
    // Keys now mean the sticker, not the text in which the caret stood.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    setSelected(placement.id)
    event.currentTarget.setPointerCapture(event.pointerId)
    const { left, top, width } = layer.current.getBoundingClientRect()
    drag.current = {
      mode,
      from: { x: event.clientX, y: event.clientY },
      start: placement,
      layer: { left, top, width },
    }
  }
  const onPointerMove = (event: PointerEvent) => {
    const running = drag.current
    if (!running) return
    const next = dragged(running, { x: event.clientX, y: event.clientY })
    drag.current = { ...running, moved: next }
    setMoved(next)
  }
  const endDrag = () => {
    const arrived = drag.current?.moved
    drag.current = null
    if (!arrived) return
    onChange(saved.map((placement) => (placement.id === arrived.id ? arrived : placement)))
    setMoved(null)
  }

  return (
    <div
      ref={layer}
      className={styles.layer}
      onPointerMove={onPointerMove}
      onPointerUp={endDrag}
      onLostPointerCapture={endDrag}
    >
      {placements.map((placement) => {
        const { id, kind, value, x, y, size, rot } = placement
        const photo = photos.find((one) => one.id === value)
        if (kind === 'photo' && !photo) return null
        return (
          <div
            key={id}
            data-sticker={kind}
            data-selected={id === selected || undefined}
            className={styles.sticker}
            title={howTo}
            style={{
              left: `calc(${x}% - ${size / 2}px)`,
              top: y - size / 2,
              width: size,
              height: size,
              transform: `rotate(${rot}deg)`,
            }}
            onPointerDown={startDrag('move', placement)}
          >
            <span className={`centred ${styles.picture}`}>
              <StickerPicture kind={kind} value={value} size={size} photo={photo} />
            </span>
            {id === selected && (
              <>
                <span
                  className={`centred ${styles.turn}`}
                  title="Rotate"
                  onPointerDown={startDrag('turn', placement)}
                >
                  <RotateCw size={12} />
                </span>
                <span
                  className={`centred ${styles.resize}`}
                  title="Resize"
                  onPointerDown={startDrag('resize', placement)}
                />
                <button
                  type="button"
                  className={`centred ${styles.remove}`}
                  aria-label="Remove sticker"
                  onPointerDown={(event) => event.stopPropagation()}
                  onClick={() => remove(placement)}
                >
                  <X size={12} />
                </button>
              </>
            )}
          </div>
        )
      })}
    </div>
  )
}
