// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, test, vi } from 'vitest'
import { coverUploadMaxBytes, shrinkCoverImage } from './shrinkCoverImage.ts'

/**
 * Width first, then height, the order in which the getters below and the table of sizes read it.
 */
type Size = readonly [width: number, height: number]

/**
 * The own size property hides the real one, so a file of three bytes can claim 25 MB and more
 * without that memory being filled.
 */
const picked = (type = 'image/png', size = 3) => {
  const file = new File(['abc'], 'cover', { type })
  Object.defineProperty(file, 'size', { value: size })
  return file
}

/**
 * The stubs read this only when they are asked, so a test can change it after they are in place.
 */
let natural: Size
let encodings: string[]
/** What the encoder makes of the canvas: its type and weight. */
let encoder: (type: string, width: number, quality: number) => readonly [type: string, bytes: number]
const release = vi.fn()

beforeEach(() => {
  natural = [4000, 3000]
  encodings = []
  encoder = (type) => [type, 1000]
  vi.stubGlobal(
    'Image',
    class {
      decode = async () => {}
      get naturalWidth() {
        return natural[0]
      }
      get naturalHeight() {
        return natural[1]
      }
    },
  )
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:cover')
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(release)
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({
    fillRect() {},
    drawImage() {},
  } as unknown as RenderingContext)
  // A plain function rather than an arrow, since it needs the canvas as its this to note the width
  // and height at each encoding.
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation(function (
    this: HTMLCanvasElement,
    answer,
    type = '',
    quality = 1,
  ) {
    // Cutting six characters drops the leading image/ of the type, which leaves entries such as
    // 1200x900 webp 0.82.
    encodings.push(`${this.width}x${this.height} ${type.slice(6)} ${quality}`)
    const [made, bytes] = encoder(type, this.width, quality as number)
    answer(new Blob([new Uint8Array(bytes)], { type: made }))
  })
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test.each<[Size, Size]>([
  [
    [4000, 3000],
    [1200, 900],
  ],
  [
    [800, 600],
    [800, 600],
  ],
  [
    [5000, 1],
    [1600, 1],
  ],
])('a picture of %o becomes one of %o', async (size, [width, height]) => {
  // For 4000 by 3000 the height decides: 900 / 3000 is 0.3, which gives 1200 by 900. A smaller
  // picture is not enlarged, and the 0.32 rows left of 5000 by 1 are raised to one.
  natural = size
  expect(await shrinkCoverImage(picked())).toMatchObject({ width, height, bytes: 1000 })
  expect(release).toHaveBeenCalledWith('blob:cover')
})

it('gives up quality before size, until the picture fits', async () => {
  // At 1200 wide all four qualities are one byte too heavy. At 960 the first still fails and 0.7
  // weighs exactly the limit, so the sixth try is kept.
  encoder = (type, width, quality) => [type, width < 1200 && quality < 0.8 ? 204_800 : 204_801]
  const cover = await shrinkCoverImage(picked())
  expect(encodings).toEqual([
    '1200x900 webp 0.82',
    '1200x900 webp 0.7',
    '1200x900 webp 0.58',
    '1200x900 webp 0.46',
    '960x720 webp 0.82',
    '960x720 webp 0.7',
  ])
  expect(cover.dataUrl).toMatch(/^data:image\/webp;base64,/)
})

it('makes a JPEG where there is no WebP', async () => {
  encoder = (type) => [type === 'image/webp' ? 'image/png' : type, 1000]
  expect((await shrinkCoverImage(picked())).dataUrl).toMatch(/^data:image\/jpeg;base64,/)
})

// The files come from functions because the table is built before beforeEach runs: a change to
// natural or encoder made here directly would be reset before its test.
test.each([
  ['SVG', () => picked('image/SVG+xml'), 'Pick a picture file (JPEG, PNG or WebP).'],
  ['text', () => picked('text/plain'), 'Pick a picture file (JPEG, PNG or WebP).'],
  [
    'heavy',
    () => picked('image/png', coverUploadMaxBytes + 1),
    'That picture is very large. Try one under 25 MB.',
  ],
  ['empty', () => ((natural = [0, 0]), picked()), 'That file could not be read as a picture.'],
  [
    'detailed',
    () => ((encoder = (type) => [type, 300_000]), picked()),
    'That picture is too detailed to keep as a cover. Try a simpler or smaller one.',
  ],
])('refuses a file that is %s', async (_name, file, reason) => {
  await expect(shrinkCoverImage(file())).rejects.toThrow(reason)
})
