/*
 * Draws peaks that rise out of a sea of clouds, painted from the sky forward. The ridges are
 * computed once, when the module loads, and a render only places them.
 */
import { ridgePath } from '../landforms.ts'
import { CloudPuff, Disc, GlowDisc, Ridge, SkyGradient } from '../sceneParts.tsx'

const peaks = ridgePath(
  180,
  [
    [300, 62, 80],
    [860, 92, 100],
  ],
  [],
  200,
)
const seaOfClouds = ridgePath(
  216,
  [],
  [
    [8, 220, 0],
    [5, 110, 1],
  ],
)
const nearClouds = ridgePath(
  236,
  [],
  [
    [6, 180, 2],
    [4, 90, 0],
  ],
)

/**
 * The three big puffs come after the peaks and before both cloud ridges, which lets them sit
 * between the two.
 */
export const CloudsScene = () => (
  <>
    <SkyGradient />
    <GlowDisc x={930} y={60} radius={190} opacity={0.55} />
    <Disc x={930} y={60} radius={28} />
    <CloudPuff x={180} y={70} scale={1.1} opacity={0.5} />
    <CloudPuff x={520} y={46} scale={0.8} opacity={0.45} />
    <Ridge shape={peaks} color="layer-1" haze={65} />
    <CloudPuff x={120} y={168} scale={2} opacity={0.55} />
    <CloudPuff x={560} y={176} scale={2.4} opacity={0.6} />
    <CloudPuff x={1040} y={170} scale={2} opacity={0.55} />
    <Ridge shape={seaOfClouds} color="cloud" opacity={0.88} />
    <Ridge shape={nearClouds} color="cloud" />
  </>
)
