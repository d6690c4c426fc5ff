/*
 * Paints a square of wooden planks on a canvas and returns it as a repeating texture. The caller
 * owns the texture and has to dispose of it.
 */
import { CanvasTexture, RepeatWrapping, SRGBColorSpace } from 'three'
import { seededRandom } from '@/random/seeded.ts'

const size = 512
const planks = 8
const tones = ['#dfb78e', '#d8ae84', '#e3bd96', '#dbb289']
const seam = 'rgb(92 56 32 / 55%)'

/** Eight planks, which fill two by two cells of the floor. */
export function floorTexture(width: number, depth: number): CanvasTexture {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = size
  const pen = canvas.getContext('2d')!
  const height = size / planks
  // A fixed seed gives the same grain each time.
  const random = seededRandom(7)
  for (let plank = 0; plank < planks; plank += 1) {
    const top = plank * height
    pen.fillStyle = tones[plank % tones.length]!
    pen.fillRect(0, top, size, height)
    for (let line = 0; line < 9; line += 1) {
      pen.fillStyle = `rgb(96 54 24 / ${3 + random() * 5}%)`
      // A plank is 64 high, and the margins keep each streak of grain within its own plank.
      pen.fillRect(0, top + 3 + random() * (height - 6), size, 1 + random() * 2)
    }
    pen.fillStyle = seam
    pen.fillRect(0, top, size, 1.5)
    // Shifts the end joint from plank to plank: 0, 173, 346, then 519 wraps round to 7.
    pen.fillRect((173 * plank) % size, top, 1.5, height)
  }
  const texture = new CanvasTexture(canvas)
  texture.wrapS = texture.wrapT = RepeatWrapping
  // One copy covers two cells each way, so a width of 8 repeats it four times.
  texture.repeat.set(width / 2, depth / 2)
  texture.colorSpace = SRGBColorSpace
  texture.anisotropy = 8
  return texture
}
