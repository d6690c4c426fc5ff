/*
 * Draws a sunset sea with a sailboat and five rows of swell. Each row starts 18 units lower than
 * the one before and combines a main wave with one of half its height and a shorter period.
 */
import { ridgePath } from '../landforms.ts'
import {
  type CoverColor,
  Disc,
  type Glint,
  Glints,
  GlowDisc,
  Horizon,
  OpenWater,
  paint,
  Ridge,
  SkyGradient,
} from '../sceneParts.tsx'

/**
 * Water and clip share this line: the sun reaches down to 168 and is cut off here.
 */
const horizon = 140

/** From the horizon to the viewer the swell grows higher and longer. */
const swell = (
  [
    [2, 70, 'water'],
    [3.5, 96, 'layer-1'],
    [5, 128, 'layer-2'],
    [6.5, 170, 'layer-3'],
    [8, 220, 'layer-4'],
  ] as readonly (readonly [amplitude: number, period: number, color: CoverColor])[]
).map(([amplitude, period, color], index) => ({
  color,
  shape: ridgePath(
    158 + 18 * index,
    [],
    [
      [amplitude, period, 1.7 * index],
      [amplitude / 2, period / 2.3, index],
    ],
  ),
}))

const glitter: readonly Glint[] = [
  [360, 160, 120],
  [500, 168, 90],
  [420, 178, 150],
  [470, 190, 70],
]

/**
 * Moved down by 126, the top of the hull at 14 comes to lie on the horizon at 140. Its own fill
 * overrides the one the sails inherit.
 */
const Sailboat = () => (
  <g transform="translate(820 126)" fill={paint('sun')}>
    <path d="M2 14V-30C18 -20 28 -4 30 14Z" opacity="0.92" />
    <path d="M-2 14V-18C-8 -4 -14 6 -20 14Z" opacity="0.7" />
    <path d="M-22 14H34C30 22 24 25 16 25H-8C-16 25 -20 21 -22 14Z" fill={paint('layer-3')} />
  </g>
)

export const SeaScene = () => (
  <>
    <SkyGradient />
    <GlowDisc x={440} y={134} radius={210} opacity={0.5} />
    <OpenWater y={horizon} />
    <Horizon y={horizon} keep="above">
      <Disc x={440} y={134} radius={34} />
    </Horizon>
    <Sailboat />
    {swell.map(({ color, shape }, index) => (
      <Ridge key={color} shape={shape} color={color} opacity={index === 0 ? 0.5 : 0.92} />
    ))}
    <Glints bars={glitter} height={2.4} opacity={0.35} />
  </>
)
