/*
 * Draws the sun half risen over water between two headlands, with its light broken into bars.
 */
import { ridgePath } from '../landforms.ts'
import { Disc, type Glint, Glints, GlowDisc, Horizon, OpenWater, Ridge, SkyGradient } from '../sceneParts.tsx'

const horizon = 152
const leftHeadland = ridgePath(
  horizon,
  [
    [120, 34, 170],
    [330, 18, 120],
  ],
  [],
  horizon,
)
const rightHeadland = ridgePath(
  horizon,
  [
    [1060, 44, 190],
    [880, 20, 120],
  ],
  [],
  horizon,
)
const shore = ridgePath(244, [[1110, 34, 190]])
/**
 * Bars narrow from 90 to 42 and swing 14 to either side of the middle. The second is 84 wide, so
 * it starts at 600 + 14 - 42 = 572, at a height of 167.
 */
const reflection = Array.from({ length: 9 }, (_, index): Glint => {
  const width = 90 - 6 * index
  return [600 + (index % 2 ? 14 : -14) - width / 2, 158 + 9 * index, width]
})

export const SunriseScene = () => (
  <>
    <SkyGradient />
    <GlowDisc x={600} y={horizon} radius={230} opacity={0.6} />
    <Ridge shape={leftHeadland} color="layer-1" />
    <Ridge shape={rightHeadland} color="layer-1" />
    <OpenWater y={horizon} />
    <Horizon y={horizon} keep="above">
      <Disc x={600} y={horizon} radius={46} />
    </Horizon>
    <Glints bars={reflection} height={2.4} opacity={(index) => 0.5 - 0.04 * index} />
    <Ridge shape={shore} color="layer-4" />
  </>
)
