import { readPicture, unreadablePicture } from '@/ui/controls/readPicture.ts'
import { goalCoverMaxBytes } from '../coverPresets.ts'

export const coverUploadMaxBytes = 25 * 1024 * 1024
export const coverFitSize = { width: 1600, height: 900 } as const
/** Tried on top of the fit, and at each of them the qualities: the largest and finest that fits is kept. */
export const coverScaleSteps = [1, 0.8, 0.64, 0.5] as const
export const coverQualitySteps = [0.82, 0.7, 0.58, 0.46] as const

export type ShrunkCover = {
  readonly dataUrl: string
  readonly bytes: number
  readonly width: number
  readonly height: number
}

const encode = (canvas: HTMLCanvasElement, type: string, quality: number) =>
  new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality))

const dataUrlOf = (picture: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(new Error(unreadablePicture))
    reader.readAsDataURL(picture)
  })

/** A picked file as a picture that is small enough to be kept with its goal. Its errors are sentences to show. */
export async function shrinkCoverImage(file: File): Promise<ShrunkCover> {
  if (!file.type.startsWith('image/') || /svg/i.test(file.type))
    throw new Error('Pick a picture file (JPEG, PNG or WebP).')
  if (file.size > coverUploadMaxBytes) throw new Error('That picture is very large. Try one under 25 MB.')
  const image = await readPicture(file)
  const canvas = document.createElement('canvas')
  const drawing = canvas.getContext('2d')
  if (!drawing) throw new Error('Pictures cannot be prepared here.')

  const { naturalWidth, naturalHeight } = image
  const fit = Math.min(1, coverFitSize.width / naturalWidth, coverFitSize.height / naturalHeight)
  for (const step of coverScaleSteps) {
    const width = Math.max(1, Math.round(naturalWidth * fit * step))
    const height = Math.max(1, Math.round(naturalHeight * fit * step))
    canvas.width = width
    canvas.height = height
    drawing.fillStyle = '#ffffff'
    drawing.fillRect(0, 0, width, height)
    drawing.drawImage(image, 0, 0, width, height)
    for (const quality of coverQualitySteps) {
      // A browser without a WebP encoder answers with a PNG.
      const webp = await encode(canvas, 'image/webp', quality)
      const picture = webp?.type === 'image/webp' ? webp : await encode(canvas, 'image/jpeg', quality)
      if (picture && picture.size <= goalCoverMaxBytes)
        return { dataUrl: await dataUrlOf(picture), bytes: picture.size, width, height }
    }
  }
  throw new Error('That picture is too detailed to keep as a cover. Try a simpler or smaller one.')
}
