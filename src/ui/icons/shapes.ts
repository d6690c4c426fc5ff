import type { Primitive } from './createIcon.tsx'

// Outlines that several icons share. Round and square frames are drawn to the same area, so that they
// look equally large side by side.
export const ring: Primitive = [12, 12, 9]
export const frame: Primitive = [4, 4, 16, 16, 3.5]

/** Laid over an icon, says "off". */
export const slash: Primitive = 'M4 4l16 16'
