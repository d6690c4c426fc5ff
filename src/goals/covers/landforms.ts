/** Outlines of the things that stand in a landscape. The canvas is 1200 wide and 240 high; y grows downwards. */
export const sceneWidth = 1200
export const sceneHeight = 240

const belowTheCanvas = 244
const stride = 10

/** A hill: where it stands, how high it rises, how wide it is. */
export type Bump = readonly [center: number, height: number, width: number]
export type Wave = readonly [amplitude: number, period: number, phase: number]
export type RidgeShape = { readonly line: string; readonly area: string }

export const rounded = (value: number): number => Math.round(value * 10) / 10

/** Bumps raise the ground and waves ripple it. From a base below the canvas only the bumps come into view. */
export function ridgePath(
  base: number,
  bumps: readonly Bump[] = [],
  waves: readonly Wave[] = [],
  floor: number = belowTheCanvas,
): RidgeShape {
  const points: string[] = []
  for (let x = 0; x <= sceneWidth; x += stride) {
    let y = base
    for (const [center, height, width] of bumps) y -= height * Math.exp(-(((x - center) / width) ** 2))
    for (const [amplitude, period, phase] of waves)
      y -= amplitude * Math.sin((2 * Math.PI * x) / period + phase)
    points.push(`${x} ${rounded(y)}`)
  }
  const line = `M${points.join('L')}`
  return { line, area: `${line}L${sceneWidth} ${floor}L0 ${floor}Z` }
}

/** Three tiers of branches, as shares of the height: the tip, the foot and the width of each. */
const tiers = [
  [1, 0.56, 0.46],
  [0.76, 0.32, 0.72],
  [0.52, 0.08, 1],
] as const
const trunkWidth = 3.2

export function pineTree(x: number, y: number, height: number, width: number): string {
  const branches = tiers.map(([tip, foot, share]) => {
    const half = (width * share) / 2
    const base = rounded(y - height * foot)
    return `M${rounded(x)} ${rounded(y - height * tip)}L${rounded(x + half)} ${base}L${rounded(x - half)} ${base}Z`
  })
  const trunkTop = rounded(y - height * 0.12)
  const trunk = `M${rounded(x - trunkWidth / 2)} ${trunkTop}h${trunkWidth}v${rounded(height * 0.14)}h${-trunkWidth}Z`
  return branches.join('') + trunk
}
