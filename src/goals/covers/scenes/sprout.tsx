/*
 * Draws a young plant on a bed of earth, with hills and drifting specks of light behind it. Specks
 * and ridges are computed once at load; the plant itself is fixed paths.
 */
import { seededRandom } from '@/random/seeded.ts'
import { ridgePath, rounded } from '../landforms.ts'
import { Disc, GlowDisc, paint, Ridge, SkyGradient } from '../sceneParts.tsx'

/**
 * The specks draw from this in turn, four values each, so their order and number shape the
 * picture.
 */
const draw = seededRandom(7)
const specks = Array.from({ length: 16 }, () => ({
  x: rounded(1200 * draw()),
  y: rounded(30 + 150 * draw()),
  radius: rounded(1.2 + 2.2 * draw()),
  opacity: 0.2 + 0.35 * draw(),
}))

const farHills = ridgePath(168, [
  [260, 54, 230],
  [900, 40, 260],
])
const hills = ridgePath(
  198,
  [
    [640, 36, 280],
    [60, 40, 200],
  ],
  [[4, 240, 1]],
)
/**
 * The bump is centred on 720, where the stem starts; if one is moved, the other has to follow.
 */
const bed = ridgePath(226, [[720, 8, 300]], [[3, 200, 0]])
const foreground = ridgePath(246, [
  [130, 18, 200],
  [1060, 22, 220],
])

/**
 * Specks are spread into Disc, so their field names must match its props, and without a colour
 * they take the default sun.
 */
export const SproutScene = () => (
  <>
    <SkyGradient />
    <GlowDisc x={1000} y={66} radius={180} />
    <Disc x={1000} y={66} radius={26} opacity={0.85} />
    {specks.map((speck) => (
      <Disc key={speck.x} {...speck} />
    ))}
    <Ridge shape={farHills} color="layer-1" />
    <Ridge shape={hills} color="layer-2" />
    <Ridge shape={bed} color="layer-3" />
    <g transform="translate(0 4)" strokeLinecap="round">
      <path d="M720 226C718 198 720 172 726 148" fill="none" stroke={paint('leaf')} strokeWidth="4.5" />
      <path d="M723 166C702 144 668 148 654 178C684 192 712 188 723 166Z" fill={paint('leaf')} />
      <path d="M726 152C736 116 780 108 808 144C786 170 746 174 726 152Z" fill={paint('leaf-2')} />
      <path
        d="M726 152C750 142 776 139 800 143"
        fill="none"
        stroke={paint('leaf')}
        strokeWidth="1.2"
        opacity="0.5"
      />
    </g>
    <Ridge shape={foreground} color="layer-4" />
  </>
)
