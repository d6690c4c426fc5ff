/*
 * Draws a river that winds out of a valley between wooded-dark layers of land. Hills come first,
 * then the water, then the banks and the foreground, so the land in front overlaps the river and
 * not the other way round.
 */
import { useId } from 'react'
import { ridgePath } from '../landforms.ts'
import { GlowDisc, paint, Ridge, SkyGradient } from '../sceneParts.tsx'

const farHills = ridgePath(
  122,
  [
    [170, 70, 190],
    [1030, 80, 200],
    [600, 14, 100],
  ],
  [],
  200,
)
const valley = ridgePath(
  178,
  [
    [60, 84, 220],
    [1140, 92, 230],
  ],
  [[4, 300, 0]],
)
const banks = ridgePath(262, [
  [70, 70, 230],
  [1130, 78, 250],
])
const foreground = ridgePath(268, [
  [0, 44, 170],
  [1200, 50, 190],
])

/**
 * The gradient spans the box of the river shape, from glow at its far end to water at the near
 * one. Its id comes from useId, as the same scene may be shown more than once on a page.
 */
export function RiverScene() {
  const id = useId()
  return (
    <>
      <SkyGradient />
      <GlowDisc x={600} y={110} radius={190} opacity={0.4} />
      <Ridge shape={farHills} color="layer-1" />
      <Ridge shape={valley} color="layer-2" />
      <linearGradient id={id} x1="0" y1="0" x2="0" y2="1">
        <stop stopColor={paint('glow')} />
        <stop offset="1" stopColor={paint('water')} />
      </linearGradient>
      <path
        d="M556 134C592 130 648 129 680 136C722 146 690 158 686 174C684 184 686 190 692 196C708 211 748 228 780 240H420C456 228 500 214 530 196C560 178 598 170 592 155C588 145 572 140 556 134Z"
        fill={`url(#${id})`}
      />
      <path
        d="M600 142C646 150 636 164 620 180C608 194 622 212 640 228"
        fill="none"
        stroke={paint('sun')}
        strokeWidth="1.6"
        opacity="0.4"
      />
      <Ridge shape={banks} color="layer-3" />
      <Ridge shape={foreground} color="layer-4" />
    </>
  )
}
