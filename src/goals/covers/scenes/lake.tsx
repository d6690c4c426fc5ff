/*
 * Draws hills and a sun over a lake that mirrors them. The same shapes are used twice, upright and
 * then flipped and faded on top of the water.
 */
import { ridgePath } from '../landforms.ts'
import { Disc, type Glint, Glints, GlowDisc, Horizon, OpenWater, Ridge, SkyGradient } from '../sceneParts.tsx'

/**
 * Hills, water, clip and mirror all hang on this one height.
 */
const shoreline = 140
const farHills = ridgePath(
  shoreline,
  [
    [240, 84, 170],
    [700, 62, 210],
    [1020, 90, 160],
  ],
  [],
  shoreline,
)
const hills = ridgePath(
  shoreline,
  [
    [100, 48, 150],
    [520, 56, 170],
    [880, 40, 150],
  ],
  [[3, 240, 1]],
  shoreline,
)
const foreground = ridgePath(246, [
  [60, 20, 200],
  [1130, 26, 220],
])
const ripples: readonly Glint[] = [
  [300, 156, 160],
  [760, 168, 220],
  [460, 184, 120],
  [980, 200, 180],
  [200, 214, 140],
]

/**
 * The matrix turns y into 280 - y: the shoreline at 140 stays in place and the sun at 76 lands at
 * 204. The clip keeps flipped parts from showing above the shore.
 */
export const LakeScene = () => (
  <>
    <SkyGradient />
    <GlowDisc x={700} y={76} radius={150} opacity={0.4} />
    <Disc x={700} y={76} radius={22} opacity={0.9} />
    <Ridge shape={farHills} color="layer-1" />
    <Ridge shape={hills} color="layer-2" />
    <OpenWater y={shoreline} glow={0.9} />
    <Horizon y={shoreline} keep="below">
      <g transform={`matrix(1 0 0 -1 0 ${2 * shoreline})`}>
        <Ridge shape={farHills} color="layer-1" opacity={0.4} />
        <Ridge shape={hills} color="layer-2" opacity={0.4} />
        <Disc x={700} y={76} radius={22} opacity={0.5} />
      </g>
    </Horizon>
    <Glints bars={ripples} height={2} opacity={0.22} />
    <Ridge shape={foreground} color="layer-4" />
  </>
)
