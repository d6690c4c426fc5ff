/*
 * Supplies the SVG pieces from which the cover scenes are put together: shaded bands, discs,
 * ridges, clouds, glints and a cut at the horizon. Colours pass through as names and become CSS
 * variables only in paint, so a scene holds no colour values of its own. Pieces with a gradient or
 * a clip take an id from useId, because url references are looked up in the whole document and
 * several covers can stand on one page. All of them draw in the coordinates of one canvas,
 * sceneWidth by sceneHeight, and the scene's order of elements decides what covers what.
 */
import { useId, type ReactNode } from 'react'
import { rounded, sceneHeight, sceneWidth, type RidgeShape } from './landforms.ts'

/** Scenes name what a colour is for; GoalCoverArt.module.css mixes it for the theme and the accent. */
export type CoverColor =
  | `sky-${1 | 2}`
  | 'glow'
  | 'sun'
  | `layer-${1 | 2 | 3 | 4}`
  | 'water'
  | 'leaf'
  | 'leaf-2'
  | 'path'
  | 'cloud'
  | `night-${1 | 2 | 3}`
  | `night-layer-${1 | 2 | 3}`
  | 'paper'
  | 'paper-2'
  | 'ink'
  | `dune-${0 | 1 | 2 | 3 | 4}`

/**
 * The name goes into the variable unchanged: leaf-2 becomes var(--cover-leaf-2). A new colour
 * therefore needs a variable of that name in the styles.
 */
export const paint = (color: CoverColor): string => `var(--cover-${color})`

type Stop = readonly [offset: number, color: CoverColor, opacity?: number]

/**
 * The offset is the key, so the stops of one gradient must have different offsets.
 */
const Stops = ({ stops }: { readonly stops: readonly Stop[] }) =>
  stops.map(([offset, color, opacity = 1]) => (
    <stop key={offset} offset={offset} stopColor={paint(color)} stopOpacity={opacity} />
  ))

type BandProps = { readonly y: number; readonly height: number; readonly stops: readonly Stop[] }

/** The full width, shaded from top to bottom. */
function Band({ y, height, stops }: BandProps) {
  // The gradient is measured on the box of the rectangle, so offsets are shares of the band's own
  // height, wherever it lies.
  const id = useId()
  return (
    <>
      <linearGradient id={id} x1="0" y1="0" x2="0" y2="1">
        <Stops stops={stops} />
      </linearGradient>
      <rect y={y} width={sceneWidth} height={height} fill={`url(#${id})`} />
    </>
  )
}

type SkyColors = readonly [top: CoverColor, middle: CoverColor, horizon: CoverColor]

/**
 * The default stands for all three colours together; a scene that passes colors has to give the
 * full triple.
 */
export const SkyGradient = ({
  colors: [top, middle, horizon] = ['sky-1', 'sky-2', 'glow'],
}: {
  readonly colors?: SkyColors
}) => (
  <Band
    y={0}
    height={sceneHeight}
    stops={[
      [0, top],
      [0.62, middle],
      [1, horizon],
    ]}
  />
)

/**
 * Clear at both rims and densest halfway down, so the band shows no edge against what lies behind
 * it.
 */
export const MistBand = ({
  y,
  height,
  opacity = 0.35,
}: {
  readonly y: number
  readonly height: number
  readonly opacity?: number
}) => (
  <Band
    y={y}
    height={height}
    stops={[
      [0, 'glow', 0],
      [0.5, 'glow', opacity],
      [1, 'glow', 0],
    ]}
  />
)

/** Water from the horizon to the foot of the canvas, lit where it meets the sky. */
export const OpenWater = ({ y, glow = 1 }: { readonly y: number; readonly glow?: number }) => (
  <Band
    y={y}
    height={sceneHeight - y}
    stops={[
      [0, 'glow', glow],
      [1, 'water'],
    ]}
  />
)

/**
 * Shared by the soft and the solid disc, which differ in their default opacity: 0.45 for the glow
 * and 1 for the disc.
 */
type DiscProps = {
  readonly x: number
  readonly y: number
  readonly radius: number
  readonly color?: CoverColor
  readonly opacity?: number
}

/** Light that thins out softly: a straight fade would show its rim as a ring in the sky. */
export function GlowDisc({ x, y, radius, color = 'sun', opacity = 0.45 }: DiscProps) {
  // With the default opacity of 0.45 the stops are 0.45, 0.279, 0.0765 and 0, the last of them
  // exactly on the rim.
  const id = useId()
  return (
    <>
      <radialGradient id={id}>
        <Stops
          stops={[
            [0, color, opacity],
            [0.35, color, opacity * 0.62],
            [0.7, color, opacity * 0.17],
            [1, color, 0],
          ]}
        />
      </radialGradient>
      <circle cx={x} cy={y} r={radius} fill={`url(#${id})`} />
    </>
  )
}

export const Disc = ({ x, y, radius, color = 'sun', opacity = 1 }: DiscProps) => (
  <circle cx={x} cy={y} r={radius} fill={paint(color)} opacity={opacity} />
)

type RidgeProps = {
  readonly shape: RidgeShape
  readonly color: CoverColor
  readonly opacity?: number
  /** Percent. */
  readonly haze?: number
  /** Width of a line of light along the top. */
  readonly edge?: number
  /**
   * Separate from opacity, which fades only the filled area and leaves the line as it is.
   */
  readonly edgeOpacity?: number
}

/** Haze gathers at its foot and sets it off from the ridge in front. */
export function Ridge({ shape, color, opacity = 1, haze = 18, edge, edgeOpacity = 1 }: RidgeProps) {
  // The top fifth of the shape keeps the pure colour. From there it blends down to the foot, where
  // a haze of 18 means 18 percent glow and 82 percent of the ridge's own colour.
  const id = useId()
  return (
    <>
      <linearGradient id={id} x1="0" y1="0" x2="0" y2="1">
        <stop offset="0.2" stopColor={paint(color)} />
        <stop offset="1" stopColor={`color-mix(in srgb, ${paint('glow')} ${haze}%, ${paint(color)})`} />
      </linearGradient>
      <path d={shape.area} fill={`url(#${id})`} opacity={opacity} />
      {edge && (
        <path d={shape.line} fill="none" stroke={paint('sun')} strokeWidth={edge} opacity={edgeOpacity} />
      )}
    </>
  )
}

type CloudPuffProps = {
  readonly x: number
  readonly y: number
  readonly scale: number
  readonly opacity: number
}

/**
 * Before scaling the cloud reaches 64 to either side of x, 32 above y and 22 below it. The opacity
 * sits on the group, so the overlapping circles do not show through as darker patches.
 */
export const CloudPuff = ({ x, y, scale, opacity }: CloudPuffProps) => (
  <g transform={`translate(${x} ${y}) scale(${scale})`} fill={paint('cloud')} opacity={opacity}>
    <ellipse cy="8" rx="64" ry="14" />
    <circle cx="-26" r="17" />
    <circle cx="4" cy="-8" r="24" />
    <circle cx="34" r="18" />
  </g>
)

/** A glint on water. */
export type Glint = readonly [left: number, top: number, width: number]

/**
 * The top is the key, so no two bars of one list may share it. A function as opacity gets the
 * index of the bar and can fade the row.
 */
export const Glints = ({
  bars,
  height,
  opacity,
}: {
  readonly bars: readonly Glint[]
  readonly height: number
  readonly opacity: number | ((index: number) => number)
}) =>
  bars.map(([left, top, width], index) => (
    <rect
      key={top}
      x={left}
      y={top}
      width={width}
      height={height}
      rx={height / 2}
      fill={paint('sun')}
      opacity={rounded2(typeof opacity === 'number' ? opacity : opacity(index))}
    />
  ))

/**
 * Shifting by ten before and after the rounding makes its step ten times finer, which small
 * differences in opacity need.
 */
const rounded2 = (value: number) => rounded(value * 10) / 10

type CutProps = { readonly y: number; readonly keep: 'above' | 'below'; readonly children: ReactNode }

/** Shows its drawing only on one side of a horizon. */
export function Horizon({ y, keep, children }: CutProps) {
  // The clip is on the outer group, so a transform among the children does not move it: they are
  // cut at y as it lies on the canvas.
  const id = useId()
  const above = keep === 'above'
  return (
    <>
      <clipPath id={id}>
        <rect y={above ? 0 : y} width={sceneWidth} height={above ? y : sceneHeight - y} />
      </clipPath>
      <g clipPath={`url(#${id})`}>{children}</g>
    </>
  )
}
