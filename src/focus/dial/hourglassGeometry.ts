const space = 340
const centre = space / 2
const ringRadius = 150
const scale = 0.74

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
    'M 46 20 C 46 74, 92 102, 95 126 L 95 134 C 92 158, 46 186, 46 240 L 154 240 C 154 186, 108 158, 105 134 L 105 126 C 108 102, 154 74, 154 20 Z',
  neckY: 126,
  topSand: { x: 40, y: 34, width: 120, height: 94 },
  bottomSand: { x: 40, y: 146, width: 120, height: 92 },
  bottomLineY: 238,
} as const
