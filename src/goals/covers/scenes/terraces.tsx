/*
 * Draws a hill of six terraces under a sun, from the top one down, so each covers the foot of the
 * one above. Waves grow with the index: 5 high at the first terrace and 10 at the last.
 */
import { type Bump, ridgePath } from '../landforms.ts'
import { type CoverColor, Disc, GlowDisc, Ridge, SkyGradient } from '../sceneParts.tsx'

type Terrace = readonly [base: number, color: CoverColor, bumps: readonly Bump[]]

/** From the top of the hill down; the flooded ones mirror the sky. */
const terraces = (
  [
    [
      128,
      'layer-1',
      [
        [300, 26, 220],
        [900, 34, 240],
      ],
    ],
    [146, 'leaf-2', [[600, 20, 300]]],
    [
      164,
      'water',
      [
        [200, 16, 260],
        [1000, 20, 240],
      ],
    ],
    [184, 'leaf', [[640, 18, 320]]],
    [
      206,
      'water',
      [
        [160, 14, 280],
        [980, 16, 260],
      ],
    ],
    [230, 'layer-3', [[560, 12, 320]]],
  ] as readonly Terrace[]
).map(([base, color, bumps], index) => ({
  color,
  shape: ridgePath(base, bumps, [[5 + index, 260 + 30 * index, 1.3 * index]]),
}))

/**
 * The index is the key because water occurs twice among the colours; the list is fixed, so
 * positions never change.
 */
export const TerracesScene = () => (
  <>
    <SkyGradient />
    <GlowDisc x={880} y={70} radius={170} />
    <Disc x={880} y={70} radius={24} opacity={0.85} />
    {terraces.map(({ color, shape }, index) => (
      <Ridge key={index} shape={shape} color={color} edge={1.5} edgeOpacity={0.45} />
    ))}
  </>
)
