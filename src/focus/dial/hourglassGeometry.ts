const space = 340
const centre = space / 2
const ringRadius = 150
const scale = 0.62

/** The dial is drawn in a square of 340 units; the hourglass stands in a space of its own, 200 by 260. */
export const hourglassGeometry = {
  space,
  centre,
  ringRadius,
  ringLength: 2 * Math.PI * ringRadius,
  haloRadius: ringRadius + 14,
  glassScale: scale,
  glassX: centre - 100 * scale,
  glassY: centre - 130 * scale,
  glass:
    'M 50 22 C 34 72, 48 100, 82 117 Q 94 123, 94 130 Q 94 137, 82 143 C 48 160, 34 188, 50 238 L 150 238 C 166 188, 152 160, 118 143 Q 106 137, 106 130 Q 106 123, 118 117 C 152 100, 166 72, 150 22 Z',
  neckY: 126,
  topSand: { x: 40, y: 34, width: 120, height: 94 },
  bottomSand: { x: 40, y: 146, width: 120, height: 92 },
  bottomLineY: 238,
} as const
