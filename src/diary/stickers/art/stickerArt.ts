/** A built-in picture: the inner markup of a drawing on a 64 x 64 grid. */
export type StickerArt = {
  readonly id: string
  readonly name: string
  readonly tags: readonly string[]
  readonly svg: string
}

export const art = (id: string, name: string, tags: string, svg: string): StickerArt => ({
  id,
  name,
  tags: tags.split(', '),
  svg,
})

/** Of every outline, and of eyes and other dots. */
export const ink = '#4f3a30'

/** An open stroke. */
export const line = (d: string, more = ''): string => `<path d="${d}" fill="none" ${more}/>`
/** A filled shape. */
export const shape = (d: string, fill: string, more = ''): string => `<path d="${d}" fill="${fill}" ${more}/>`
/** A filled round without an outline. */
export const dot = (x: number, y: number, r: number, fill: string = ink): string =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" stroke="none"/>`
/** A soft light on a surface. */
export const shine = (d: string, width = 2.5): string =>
  line(d, `stroke="#ffffff" stroke-width="${width}" opacity=".8"`)
