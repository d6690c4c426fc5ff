/*
 * Scatters leaves over grained paper, with a pale disc and one long twig behind them. Each leaf is
 * a row of numbers applied to the same three paths: the blade, a lighter upper half and the
 * midrib.
 */
import { useId } from 'react'
import { sceneHeight, sceneWidth } from '../landforms.ts'
import { Disc, paint } from '../sceneParts.tsx'

/**
 * The point is where the leaf begins, not its middle; turn is in degrees, clockwise when positive.
 */
type Leaf = readonly [
  x: number,
  y: number,
  turn: number,
  scale: number,
  color: 'leaf' | 'leaf-2',
  opacity: number,
]

/**
 * Every x must differ, since it serves as the key.
 */
const leaves: readonly Leaf[] = [
  [90, 70, -28, 1.1, 'leaf', 0.9],
  [210, 168, 16, 0.8, 'leaf-2', 0.8],
  [330, 60, 34, 0.7, 'leaf-2', 0.6],
  [470, 150, -14, 1.2, 'leaf', 0.85],
  [610, 70, 22, 0.9, 'leaf-2', 0.75],
  [740, 178, -34, 0.8, 'leaf', 0.7],
  [860, 80, 10, 1.15, 'leaf', 0.9],
  [990, 170, 28, 0.85, 'leaf-2', 0.8],
  [1110, 64, -22, 1, 'leaf', 0.85],
  [1040, 214, -8, 0.6, 'leaf-2', 0.55],
  [150, 218, 30, 0.6, 'leaf-2', 0.55],
]

/**
 * Two layers over the full canvas: a diagonal shade, then a tile of two faint dots repeated every
 * 7 units. One id with two endings serves both definitions.
 */
function Paper() {
  const id = useId()
  return (
    <>
      <linearGradient id={`${id}-shade`} x1="0" y1="0" x2="1" y2="1">
        <stop stopColor={paint('paper')} />
        <stop offset="1" stopColor={paint('paper-2')} />
      </linearGradient>
      <pattern id={`${id}-grain`} width="7" height="7" patternUnits="userSpaceOnUse">
        <Disc x={1.5} y={2} radius={0.6} color="ink" opacity={0.1} />
        <Disc x={5.2} y={5.4} radius={0.5} color="ink" opacity={0.07} />
      </pattern>
      <rect width={sceneWidth} height={sceneHeight} fill={`url(#${id}-shade)`} />
      <rect width={sceneWidth} height={sceneHeight} fill={`url(#${id}-grain)`} />
    </>
  )
}

/**
 * A leaf is scaled and turned about its own start before it is moved, so a scale of 1.1 makes the
 * blade 110 long without shifting that start.
 */
export const LeavesScene = () => (
  <>
    <Paper />
    <Disc x={800} y={120} radius={104} color="glow" opacity={0.25} />
    <path
      d="M-10 150C110 110 220 108 330 130C440 152 530 150 640 128C760 104 860 104 960 124C1060 144 1130 144 1210 130"
      fill="none"
      stroke={paint('leaf')}
      strokeWidth="2"
      strokeLinecap="round"
      opacity="0.35"
    />
    {leaves.map(([x, y, turn, scale, color, opacity]) => (
      <g key={x} transform={`translate(${x} ${y}) rotate(${turn}) scale(${scale})`} opacity={opacity}>
        <path d="M0 0C26 -36 74 -36 100 0C74 36 26 36 0 0Z" fill={paint(color)} />
        <path d="M0 0C26 -36 74 -36 100 0Z" fill={paint('sun')} opacity="0.14" />
        <path d="M0 0H88" stroke={paint('ink')} strokeWidth="1.6" opacity="0.35" />
      </g>
    ))}
  </>
)
