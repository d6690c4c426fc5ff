/*
 * Draws a mountain range with a trail leading towards it. Four ridges, computed at load, are
 * painted from the farthest to the nearest.
 */
import { ridgePath } from '../landforms.ts'
import { Disc, GlowDisc, MistBand, paint, Ridge, SkyGradient } from '../sceneParts.tsx'

const peaks = ridgePath(150, [
  [300, 92, 170],
  [620, 72, 210],
  [930, 104, 170],
  [1110, 62, 130],
])
const slopes = ridgePath(
  180,
  [
    [170, 72, 160],
    [520, 96, 190],
    [820, 64, 180],
    [1090, 82, 160],
  ],
  [[5, 260, 1]],
)
const foothills = ridgePath(
  207,
  [
    [420, 40, 230],
    [980, 52, 210],
  ],
  [[4, 300, 2]],
)
const meadow = ridgePath(238, [
  [80, 26, 210],
  [1010, 34, 230],
])

/**
 * The mist lies between the peaks and the slopes, so it veils only what is behind it. The trail
 * follows the foothills and precedes the meadow, which can therefore cover its near end.
 */
export const MountainScene = () => (
  <>
    <SkyGradient />
    <GlowDisc x={850} y={92} radius={150} />
    <Disc x={850} y={92} radius={30} opacity={0.9} />
    <Ridge shape={peaks} color="layer-1" />
    <MistBand y={128} height={60} opacity={0.3} />
    <Ridge shape={slopes} color="layer-2" />
    <Ridge shape={foothills} color="layer-3" />
    <path
      d="M150 244C250 236 380 232 440 202C480 182 620 196 716 170C742 163 768 162 790 156"
      fill="none"
      stroke={paint('path')}
      strokeWidth="5"
      strokeLinecap="round"
      opacity="0.55"
    />
    <Ridge shape={meadow} color="layer-4" />
  </>
)
