/*
 * Draws a low sun behind four rows of dunes. The list runs from the farthest row to the nearest,
 * and as each is painted over those before it, its order is the depth of the picture.
 */
import { ridgePath } from '../landforms.ts'
import { Disc, GlowDisc, Ridge, SkyGradient } from '../sceneParts.tsx'

/**
 * The const assertion keeps each colour a literal that Ridge accepts. Colours are also the keys,
 * so none may repeat.
 */
const dunes = [
  {
    color: 'dune-1',
    shape: ridgePath(
      150,
      [
        [260, 36, 320],
        [900, 28, 280],
      ],
      [[6, 420, 0.4]],
    ),
  },
  {
    color: 'dune-2',
    shape: ridgePath(
      182,
      [
        [620, 44, 300],
        [60, 30, 200],
      ],
      [[7, 360, 2]],
    ),
  },
  {
    color: 'dune-3',
    shape: ridgePath(
      212,
      [
        [980, 36, 260],
        [300, 26, 220],
      ],
      [[6, 300, 1]],
    ),
  },
  { color: 'dune-4', shape: ridgePath(240, [[560, 18, 320]], [[5, 260, 3]]) },
] as const

export const DunesScene = () => (
  <>
    <SkyGradient colors={['sky-1', 'glow', 'dune-0']} />
    <GlowDisc x={300} y={110} radius={200} opacity={0.5} />
    <Disc x={300} y={110} radius={38} opacity={0.9} />
    {dunes.map(({ color, shape }) => (
      <Ridge key={color} shape={shape} color={color} edge={1.4} edgeOpacity={0.4} />
    ))}
  </>
)
