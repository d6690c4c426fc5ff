/** Line paths on the grid of 48 units, drawn one after the other. */
export type Motif = readonly string[]

/** Zero degrees point to the right, 90 down. */
export function pointAt(
  cx: number,
  cy: number,
  radius: number,
  degrees: number,
): readonly [x: number, y: number] {
  const angle = (degrees * Math.PI) / 180
  return [cx + radius * Math.cos(angle), cy + radius * Math.sin(angle)]
}

const around = (...place: Parameters<typeof pointAt>): string =>
  pointAt(...place)
    .map((value) => value.toFixed(1))
    .join(' ')

/** Five points, the first one straight up. */
export function starPath(cx: number, cy: number, r: number): string {
  const corners = Array.from({ length: 10 }, (_, k) => around(cx, cy, k % 2 ? 0.45 * r : r, k * 36 - 90))
  return `M${corners.join('L')}Z`
}

/** One path for each ray, the first one to the right. */
export const rayPaths = (cx: number, cy: number, inner: number, outer: number, count: number): Motif =>
  Array.from({ length: count }, (_, k) => {
    const degrees = (k * 360) / count
    return `M${around(cx, cy, inner, degrees)}L${around(cx, cy, outer, degrees)}`
  })

/** The round ends of the line make a dot of it. */
export const dotPath = (x: number, y: number): string => `M${x} ${y}h.1`
