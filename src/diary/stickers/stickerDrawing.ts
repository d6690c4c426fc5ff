export const photoShapes = ['circle', 'rounded', 'heart', 'star'] as const
export type PhotoShape = (typeof photoShapes)[number]

/** The side of every photo sticker, in pixels. */
export const STICKER_MAKER_SIZE = 320

export type PhotoView = { readonly zoom: number; readonly x: number; readonly y: number }

/** Inside the inset square, so that its white edge is whole. */
function heart(context: CanvasRenderingContext2D, side: number, inset: number): void {
  const c = side / 2
  const r = c - inset
  const at = (x: number, y: number) => [c + x * r, c + y * r] as const
  context.moveTo(...at(0, 1))
  context.bezierCurveTo(...at(-0.5, 0.62), ...at(-1.02, 0.25), ...at(-1, -0.3))
  context.bezierCurveTo(...at(-0.98, -1.08), ...at(-0.2, -1.18), ...at(0, -0.58))
  context.bezierCurveTo(...at(0.2, -1.18), ...at(0.98, -1.08), ...at(1, -0.3))
  context.bezierCurveTo(...at(1.02, 0.25), ...at(0.5, 0.62), ...at(0, 1))
}

export function traceStickerShape(
  context: CanvasRenderingContext2D,
  shape: PhotoShape,
  side: number,
  inset: number,
): void {
  const c = side / 2
  const r = c - inset
  context.beginPath()
  if (shape === 'circle') context.arc(c, c, r, 0, 2 * Math.PI)
  else if (shape === 'rounded') context.roundRect(inset, inset, 2 * r, 2 * r, 0.22 * 2 * r)
  else if (shape === 'heart') heart(context, side, inset)
  else
    for (let k = 0; k < 10; k += 1) {
      const angle = ((-90 + k * 36) * Math.PI) / 180
      const radius = k % 2 === 0 ? r : r / 2
      context.lineTo(c + radius * Math.cos(angle), c + radius * Math.sin(angle))
    }
  context.closePath()
}

/** The photo cut to the shape, with a white edge and a soft shadow. */
export function drawSticker(
  canvas: HTMLCanvasElement,
  photo: HTMLImageElement,
  shape: PhotoShape,
  { zoom, x, y }: PhotoView,
): void {
  const context = canvas.getContext('2d')
  if (!context) return
  const side = STICKER_MAKER_SIZE
  const pad = side * 0.06
  context.clearRect(0, 0, side, side)

  context.save()
  context.shadowColor = 'rgba(0,0,0,0.25)'
  context.shadowBlur = side * 0.03
  context.shadowOffsetY = side * 0.01
  context.fillStyle = '#ffffff'
  traceStickerShape(context, shape, side, pad * 0.35)
  context.fill()
  context.restore()

  context.save()
  traceStickerShape(context, shape, side, pad)
  context.clip()
  const scale = Math.max(side / photo.naturalWidth, side / photo.naturalHeight) * zoom
  const [width, height] = [photo.naturalWidth * scale, photo.naturalHeight * scale]
  context.drawImage(photo, (side - width) / 2 + x, (side - height) / 2 + y, width, height)
  context.restore()
}
