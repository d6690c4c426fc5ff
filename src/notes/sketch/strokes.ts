import { parseJson } from '@/platform/pageStorage.ts'

/** The drawing's own units; it is scaled to whatever size it is shown at. */
export const sketchWidth = 1600
export const sketchHeight = 1000
/** Behind every picture of a drawing, in both themes: the ink colours are made for it. */
export const sketchPaper = '#fbfaf7'

export const sketchColors = ['#1f2937', '#2563eb', '#dc2626', '#16a34a', '#7c3aed', '#f59e0b'] as const
export const penSizes = [
  { id: 's', width: 2 },
  { id: 'm', width: 4 },
  { id: 'l', width: 9 },
] as const

export type SketchTool = 'pen' | 'highlighter' | 'eraser'
/** x and y in the drawing's units, and the pressure from 0 to 1. */
export type SketchPoint = readonly [x: number, y: number, pressure: number]
export type SketchStroke = {
  readonly tool: SketchTool
  readonly color: string
  readonly size: number
  readonly points: readonly SketchPoint[]
}

export function parseStrokes(
  stored: string | readonly SketchStroke[] | null | undefined,
): readonly SketchStroke[] {
  const strokes = typeof stored === 'string' ? parseJson(stored) : stored
  return Array.isArray(strokes) ? strokes : []
}

const widthFactor: Readonly<Record<SketchTool, number>> = { pen: 1, highlighter: 4, eraser: 5 }

export function drawStroke(context: CanvasRenderingContext2D, stroke: SketchStroke): void {
  const { tool, color, size, points } = stroke
  const [first, ...rest] = points ?? []
  if (!first) return
  const width = size * (widthFactor[tool] ?? 1)
  context.save()
  context.lineCap = 'round'
  context.lineJoin = 'round'
  context.strokeStyle = color
  context.fillStyle = color
  context.lineWidth = width
  if (tool === 'eraser') context.globalCompositeOperation = 'destination-out'
  if (tool === 'highlighter') {
    context.globalAlpha = 0.32
    context.globalCompositeOperation = 'multiply'
  }
  context.beginPath()
  if (rest.length === 0) {
    context.arc(first[0], first[1], width / 2, 0, Math.PI * 2)
    context.fill()
  } else if (tool === 'pen') drawPressed(context, points, width)
  else drawSmooth(context, points)
  context.restore()
}

/** Each piece as wide as the pen was pressed there. */
function drawPressed(context: CanvasRenderingContext2D, points: readonly SketchPoint[], width: number): void {
  for (let index = 1; index < points.length; index += 1) {
    const [from, to] = [points[index - 1]!, points[index]!]
    context.beginPath()
    context.lineWidth = width * (0.45 + (0.9 * (from[2] + to[2])) / 2)
    context.moveTo(from[0], from[1])
    context.lineTo(to[0], to[1])
    context.stroke()
  }
}

/** One path, so that a transparent stroke does not darken where it overlaps itself. */
function drawSmooth(context: CanvasRenderingContext2D, points: readonly SketchPoint[]): void {
  const last = points.at(-1)!
  context.moveTo(points[0]![0], points[0]![1])
  for (let index = 1; index < points.length - 1; index += 1) {
    const [x, y] = points[index]!
    const [nextX, nextY] = points[index + 1]!
    context.quadraticCurveTo(x, y, (x + nextX) / 2, (y + nextY) / 2)
  }
  context.lineTo(last[0], last[1])
  context.stroke()
}

export function drawStrokes(context: CanvasRenderingContext2D, strokes: readonly SketchStroke[]): void {
  context.clearRect(0, 0, sketchWidth, sketchHeight)
  for (const stroke of strokes) drawStroke(context, stroke)
}

function surface(width: number, height: number) {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  return { canvas, context: canvas.getContext('2d')! }
}

/** Half the drawing's size, on paper, as a data address. */
export function strokesToPng(strokes: readonly SketchStroke[]): string {
  const ink = surface(sketchWidth, sketchHeight)
  drawStrokes(ink.context, strokes)
  const { canvas, context } = surface(sketchWidth / 2, sketchHeight / 2)
  context.fillStyle = sketchPaper
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(ink.canvas, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/png')
}

export type SavedSketch = { readonly strokes: readonly SketchStroke[]; readonly png: string }
export const withPicture = (strokes: readonly SketchStroke[]): SavedSketch => ({
  strokes,
  png: strokesToPng(strokes),
})

/** The text of a note that is one drawing. */
export const sketchNoteContent = (strokes: readonly SketchStroke[]): string =>
  `<p><img src="${strokesToPng(strokes)}" alt="Sketch"></p>`
