import { useLayoutEffect, useRef, useState, type PointerEvent } from 'react'
import { changeWithUndo, createTakeBacks } from '@/store/takeBack.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Eraser, Highlighter, Pen, Redo2, Trash2, Undo2 } from '@/ui/icons/icons.tsx'
import styles from './SketchCanvas.module.css'
import {
  drawStroke,
  drawStrokes,
  parseStrokes,
  penSizes,
  sketchColors,
  sketchHeight,
  sketchPaper,
  sketchWidth,
  type SketchPoint,
  type SketchStroke,
  type SketchTool,
} from './strokes.ts'
import { useUnusedKeys } from './useUnusedKeys.ts'

const tools = [
  { id: 'pen', label: 'Pen', icon: Pen },
  { id: 'highlighter', label: 'Highlighter', icon: Highlighter },
  { id: 'eraser', label: 'Eraser', icon: Eraser },
] as const

type PenSize = (typeof penSizes)[number]['id']

type SketchCanvasProps = {
  /** Read once. */
  readonly initialStrokes?: string | readonly SketchStroke[]
  /** After every finished stroke, undo, redo and clear. */
  readonly onChange?: ((strokes: readonly SketchStroke[]) => unknown) | undefined
  readonly autoFocus?: boolean
}

export function SketchCanvas({ initialStrokes, onChange, autoFocus = false }: SketchCanvasProps) {
  const [strokes, setStrokes] = useState(() => parseStrokes(initialStrokes))
  const [undone, setUndone] = useState<readonly SketchStroke[]>([])
  const [tool, setTool] = useState<SketchTool>('pen')
  const [color, setColor] = useState<string>(sketchColors[0])
  const [size, setSize] = useState<PenSize>('m')
  const canvas = useRef<HTMLCanvasElement>(null)
  /** Strokes can follow each other faster than the page is drawn. */
  const committed = useRef(strokes)
  const current = useRef<{ readonly pointer: number; readonly stroke: SketchStroke } | null>(null)
  const [clearings] = useState(createTakeBacks)

  const context = () => canvas.current!.getContext('2d')!
  useLayoutEffect(() => drawStrokes(context(), strokes), [strokes])

  const commit = (next: readonly SketchStroke[]) => {
    committed.current = next
    setStrokes(next)
    return onChange?.(next)
  }

  const undo = () => {
    const last = committed.current.at(-1)
    if (!last) return void clearings.takeBackLast()
    setUndone((list) => [...list, last])
    commit(committed.current.slice(0, -1))
  }
  const redo = () => {
    const last = undone.at(-1)
    if (!last) return
    setUndone(undone.slice(0, -1))
    commit([...committed.current, last])
  }
  const clear = () => {
    const before = committed.current
    if (before.length === 0) return
    void changeWithUndo({
      message: 'Sketch cleared.',
      change: () => {
        setUndone([])
        commit([])
      },
      // The drawing may have been left by then: whoever keeps it says whether it is back. What was drawn since stays.
      restore: () => commit([...before, ...committed.current]),
      takeBacks: clearings,
    })
  }

  const onKeyDown = (event: KeyboardEvent) => {
    if ((!event.ctrlKey && !event.metaKey) || event.altKey) return
    const key = event.key.toLowerCase()
    const isUndo = key === 'z' && !event.shiftKey
    if (!isUndo && key !== 'y' && key !== 'z') return
    event.preventDefault()
    if (isUndo) undo()
    else redo()
  }
  useUnusedKeys(onKeyDown)

  const pointOf = (event: { clientX: number; clientY: number; pressure: number }): SketchPoint => {
    const box = canvas.current!.getBoundingClientRect()
    return [
      ((event.clientX - box.left) / box.width) * sketchWidth,
      ((event.clientY - box.top) / box.height) * sketchHeight,
      event.pressure || 0.5,
    ]
  }

  const start = (event: PointerEvent<HTMLCanvasElement>) => {
    if (current.current || (event.pointerType === 'mouse' && event.button !== 0)) return
    event.currentTarget.setPointerCapture(event.pointerId)
    const stroke: SketchStroke = {
      tool,
      color: tool === 'eraser' ? '#000' : color,
      size: penSizes.find(({ id }) => id === size)!.width,
      points: [pointOf(event)],
    }
    current.current = { pointer: event.pointerId, stroke }
    drawStroke(context(), stroke)
  }

  const move = (event: PointerEvent<HTMLCanvasElement>) => {
    const drawing = current.current
    if (drawing?.pointer !== event.pointerId) return
    const samples = event.nativeEvent.getCoalescedEvents?.() ?? []
    const added = (samples.length > 0 ? samples : [event.nativeEvent]).map(pointOf)
    const { stroke } = drawing
    const longer = { ...stroke, points: [...stroke.points, ...added] }
    current.current = { ...drawing, stroke: longer }
    if (stroke.tool === 'pen') drawStroke(context(), { ...stroke, points: [stroke.points.at(-1)!, ...added] })
    else {
      drawStrokes(context(), committed.current)
      drawStroke(context(), longer)
    }
  }

  const end = (event: PointerEvent<HTMLCanvasElement>) => {
    const drawing = current.current
    if (drawing?.pointer !== event.pointerId) return
    current.current = null
    setUndone([])
    commit([...committed.current, drawing.stroke])
  }

  return (
    <div
      className={`column ${styles.sketch}`}
      // After any press here the keys mean the drawing. A tool would lose them where its press disables it.
      tabIndex={-1}
      onPointerDown={({ currentTarget }) => currentTarget.focus({ preventScroll: true, focusVisible: false })}
      onMouseDown={(event) => event.preventDefault()}
      onKeyDown={({ nativeEvent }) => onKeyDown(nativeEvent)}
    >
      <div role="toolbar" aria-label="Drawing tools" className={`row ${styles.tools}`}>
        <div className={`row ${styles.group}`}>
          {tools.map(({ id, label, icon }) => (
            <IconButton
              key={id}
              size="sm"
              label={label}
              icon={icon}
              aria-pressed={tool === id}
              onClick={() => setTool(id)}
            />
          ))}
        </div>
        <div className={`row ${styles.group}`}>
          {sketchColors.map((entry) => (
            <button
              key={entry}
              type="button"
              className={`centred pressable ${styles.color}`}
              style={{ color: entry }}
              aria-label={`Color ${entry}`}
              aria-pressed={tool !== 'eraser' && color === entry}
              onClick={() => {
                setColor(entry)
                if (tool === 'eraser') setTool('pen')
              }}
            />
          ))}
        </div>
        <div className={`row ${styles.group}`}>
          {penSizes.map(({ id, width }) => (
            <button
              key={id}
              type="button"
              className={`centred pressable ${styles.size}`}
              aria-label={`Size ${id}`}
              aria-pressed={size === id}
              onClick={() => setSize(id)}
            >
              <span style={{ width: width + 4, height: width + 4 }} />
            </button>
          ))}
        </div>
        <div className={`row ${styles.group}`}>
          <IconButton
            size="sm"
            label="Undo (Ctrl+Z)"
            icon={Undo2}
            disabled={strokes.length === 0}
            onClick={undo}
          />
          <IconButton
            size="sm"
            label="Redo (Ctrl+Y)"
            icon={Redo2}
            disabled={undone.length === 0}
            onClick={redo}
          />
          <IconButton size="sm" label="Clear" icon={Trash2} disabled={strokes.length === 0} onClick={clear} />
        </div>
      </div>
      <canvas
        ref={canvas}
        width={sketchWidth}
        height={sketchHeight}
        className={styles.paper}
        style={{ background: sketchPaper }}
        aria-label="Drawing canvas"
        tabIndex={autoFocus ? 0 : -1}
        onPointerDown={start}
        onPointerMove={move}
        onPointerUp={end}
        onPointerCancel={end}
      />
    </div>
  )
}
