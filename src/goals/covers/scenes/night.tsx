/*
 * Draws a starry sky with a crescent moon and a shooting star above three dark ridges. Stars and
 * ridges are made once at load, so rendering again does not move them.
 */
import { useId } from 'react'
import { seededRandom } from '@/random/seeded.ts'
import { ridgePath, rounded } from '../landforms.ts'
import { Disc, GlowDisc, Ridge, SkyGradient } from '../sceneParts.tsx'

/**
 * Each star takes four draws in the order of its fields. Another draw or another order would
 * change every star after it.
 */
const draw = seededRandom(21)
const stars = Array.from({ length: 90 }, () => ({
  cx: rounded(1200 * draw()),
  cy: rounded(150 * draw()),
  r: rounded(0.5 + 1.5 * draw()),
  opacity: Math.round(100 * (0.25 + 0.7 * draw())) / 100,
}))

const farHills = ridgePath(176, [
  [200, 70, 200],
  [700, 90, 230],
  [1100, 60, 160],
])
const hills = ridgePath(
  206,
  [
    [460, 40, 240],
    [980, 56, 220],
  ],
  [[4, 260, 1]],
)
const foreground = ridgePath(238, [
  [120, 24, 220],
  [880, 22, 240],
])

/**
 * White in the mask keeps and black removes: the black circle, shifted 12 right and 8 up, leaves a
 * crescent at the lower left. The white one is a unit larger than the disc, so it does not trim
 * the rim.
 */
function CrescentMoon() {
  const id = useId()
  return (
    <>
      <mask id={id}>
        <circle cx="950" cy="66" r="27" fill="white" />
        <circle cx="962" cy="58" r="24" fill="black" />
      </mask>
      <g mask={`url(#${id})`}>
        <Disc x={950} y={66} radius={26} />
      </g>
    </>
  )
}

export const NightScene = () => (
  <>
    <SkyGradient colors={['night-1', 'night-2', 'night-3']} />
    <GlowDisc x={260} y={90} radius={240} color="night-3" opacity={0.35} />
    <g fill="white">
      {stars.map((star) => (
        <circle key={`${star.cx} ${star.cy}`} {...star} />
      ))}
    </g>
    <GlowDisc x={950} y={66} radius={110} opacity={0.3} />
    <CrescentMoon />
    <path d="M420 40L520 70" stroke="white" strokeWidth="1.4" strokeLinecap="round" opacity="0.4" />
    <Ridge shape={farHills} color="night-layer-1" haze={5} />
    <Ridge shape={hills} color="night-layer-2" haze={5} />
    <Ridge shape={foreground} color="night-layer-3" haze={5} />
  </>
)
