import { seededRandom } from '@/random/seeded.ts'
import { pineTree, ridgePath, sceneWidth } from '../landforms.ts'
import { type CoverColor, GlowDisc, MistBand, paint, Ridge, SkyGradient } from '../sceneParts.tsx'

const hills = ridgePath(
  150,
  [
    [200, 50, 230],
    [700, 36, 260],
  ],
  [],
  170,
)

const draw = seededRandom(5)

/** One path for the whole row: its trees have one colour. */
function treeRow(count: number, foot: number, lowest: number, highest: number, ratio: number): string {
  return Array.from({ length: count }, (_, index) => {
    const height = lowest + draw() * (highest - lowest)
    const x = ((index + 0.2 + 0.6 * draw()) * sceneWidth) / count
    return pineTree(x, foot + 6 * draw(), height, height * ratio)
  }).join('')
}

// The rows share one generator, so their order is part of the picture.
const farRow = treeRow(34, 166, 34, 56, 0.5)
const middleRow = treeRow(22, 196, 56, 88, 0.52)
const nearRow = treeRow(11, 240, 96, 146, 0.5)

/** The line of the same colour rounds the tips. */
const Trees = ({ row, color }: { readonly row: string; readonly color: CoverColor }) => (
  <path d={row} fill={paint(color)} stroke={paint(color)} strokeWidth="2" strokeLinejoin="round" />
)

export const PinesScene = () => (
  <>
    <SkyGradient />
    <GlowDisc x={760} y={80} radius={170} opacity={0.4} />
    <Ridge shape={hills} color="layer-1" haze={65} />
    <Trees row={farRow} color="layer-1" />
    <MistBand y={120} height={80} opacity={0.5} />
    <Trees row={middleRow} color="layer-2" />
    <MistBand y={150} height={80} opacity={0.4} />
    <Trees row={nearRow} color="layer-4" />
  </>
)
