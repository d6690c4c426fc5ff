/*
 * Builds the geometry of an open flower for each bloom shape. flowerHead picks the builder by
 * `bloom`, softens its result while the middle is still at the origin, and then lifts it to the
 * wanted height. Only the spike uses that height itself: it stands its stalks on the ground and
 * shifts them down by the same amount, which the final lift cancels.
 */
import type { BloomShape } from '@/garden/model/species.ts'
import { blade, ruffle, shell } from '../shapes/petals.ts'
import { ball, merged, placed, pole, ring, shade, softened, type Shape } from '../shapes/shapes.ts'
import { green, type PlantColours } from './plantColours.ts'

/** A head that looks up, before it is tipped forwards; its middle is the origin. */
type Head = (colours: PlantColours, height: number) => Shape

/**
 * Odd petals sit 0.012 higher, so that overlapping neighbours don't lie in one plane. In a ring of
 * nine the last and the first are both low.
 */
const petalRing = (count: number, radius: number, petal: (index: number) => Shape): Shape =>
  merged(ring(count, (index) => placed(petal(index), { p: [0, 0.012 * (index % 2), radius] })))

/**
 * The petals start at radius 0.085, under the central ball of 0.125, which hides their feet. The
 * darker ball reaches 0.03 + 0.075 × 0.4 = 0.06 and so shows above the larger one, which ends at
 * 0.0525. The green ball closes the underside.
 */
const disc: Head = ({ petal, center }) =>
  placed(
    merged([
      petalRing(12, 0.085, () =>
        blade({
          length: 0.185,
          width: 0.1,
          belly: 0.45,
          lean: 1.25,
          curl: 0.3,
          tint: [shade(petal, -0.1), petal],
        }),
      ),
      ball(0.125, [shade(center, -0.3), center], { scale: [1, 0.42, 1] }, 12),
      ball(0.075, shade(center, -0.35), { p: [0, 0.03, 0], scale: [1, 0.4, 1] }, 12),
      ball(0.11, green.dark, { p: [0, -0.035, 0], scale: [1, 0.4, 1] }),
    ]),
    { rot: [1.05, 0, 0] },
  )

const daisy: Head = ({ id, petal, center }) => {
  // Cosmos shares this head but has broader, notched petals and a smaller middle. Any other id
  // with this bloom gets the narrow petals.
  const wide = id === 'cosmos'
  return placed(
    merged([
      petalRing(9, 0.03, (index) => {
        // The outer tint steps through 0, -0.07 and -0.14. Nine petals hold that pattern exactly
        // three times, so it meets itself round the ring.
        const tint = [shade(petal, wide ? -0.4 : -0.08), shade(petal, -0.07 * (index % 3))] as const
        return wide
          ? blade({
              length: 0.2,
              width: 0.125,
              belly: 0.72,
              tip: 0.55,
              notch: 0.08,
              lean: 1.2,
              curl: 0.25,
              cup: 0.08,
              tint,
            })
          : blade({
              length: 0.18,
              width: 0.085,
              belly: 0.6,
              tip: 0.3,
              lean: 1.35,
              curl: 0.25,
              cup: 0.08,
              tint,
            })
      }),
      ball(wide ? 0.048 : 0.068, [shade(center, -0.15), center], { p: [0, 0.015, 0], scale: [1, 0.7, 1] }),
    ]),
    { rot: [0.75, 0, 0] },
  )
}

const cup: Head = ({ id, petal, center }) => {
  // Poppy opens into a bowl. Any other id with this bloom gets the closed cup.
  const open = id === 'poppy'
  const tint = [shade(petal, -0.18), shade(petal, 0.04)] as const
  // Each petal covers 1.2 radians to either side at its foot, 7.2 for the three together against
  // 6.28 for the full round, so they overlap. `profile` and `spread` need equally many entries,
  // because shell reads them by the same row. The poppy's rims differ in radius, 0.215, 0.203 and
  // 0.191, which keeps overlapping edges apart.
  const petals = ring(3, (index) =>
    open
      ? shell({
          profile: [
            [0.02, -0.05],
            [0.1, -0.02],
            [0.165, 0.05],
            [0.2, 0.12],
            [0.215 - 0.012 * index, 0.16],
          ],
          spread: [1.2, 1.2, 1.2, 1.05, 0.7],
          tint,
        })
      : shell({
          profile: [
            [0.02, -0.1],
            [0.09, -0.07],
            [0.12, 0],
            [0.108, 0.08],
            [0.085, 0.14],
            [0.07, 0.175],
          ],
          spread: [1.2, 1.2, 1.2, 1, 0.6, 0.05],
          tint,
        }),
  )
  return placed(merged([...petals, ball(open ? 0.05 : 0.04, center, { p: [0, open ? 0.01 : 0.06, 0] })]), {
    scale: open ? 1 : 1.2,
  })
}

/**
 * Three ruffles stacked so that each shows above the one below: their tops lie at about 0.11, 0.15
 * and 0.18.
 */
const pompom: Head = ({ petal, center }) =>
  merged([
    ruffle(0.18, 9, 0.1, [shade(petal, -0.14), petal], { scale: [1, 0.62, 1] }),
    ruffle(0.13, 7, 0.1, [center, shade(petal, -0.05)], { p: [0, 0.075, 0], scale: [1, 0.6, 1] }),
    ruffle(0.075, 5, 0.1, shade(petal, 0.06), { p: [0, 0.135, 0], scale: [1, 0.65, 1] }),
    ball(0.06, green.dark, { p: [0, -0.08, 0], scale: [1, 0.7, 1] }),
  ])

/** A whorl of small petals that reach up and out. */
const floret = (size: number, tint: string): Shape =>
  merged([
    ball(size * 0.62, shade(tint, -0.25), { scale: [1, 1.2, 1] }, 6),
    ...ring(5, () =>
      blade({
        length: size * 1.5,
        width: size * 1.05,
        lean: 0.35,
        curl: 0.7,
        tint: [shade(tint, -0.1), shade(tint, 0.16)],
        rows: 2,
      }),
    ),
  ])

/** The stalks stand on the ground, so that they need the height of the plant. */
const spike: Head = ({ petal, center, stem }, height) =>
  merged(
    [0, 1, 2].map((index) => {
      // At a height of 0.65 the stalks measure 0.65, 0.559 and 0.598.
      const tall = height * [1, 0.86, 0.92][index]!
      // Five florets from halfway up the stalk to 0.96 of it, shrinking from 0.075 to 0.039 and
      // set slightly left and right in turn.
      const florets = Array.from({ length: 5 }, (_, place) => {
        const size = 0.075 - 0.009 * place
        return placed(floret(size, place % 2 ? petal : center), {
          p: [(place % 2 ? 1 : -1) * size * 0.18, tall * (0.5 + 0.115 * place), 0],
          rot: [0, place, 0],
        })
      })
      // Raised by half its length to bring its foot to the origin. The lean below then turns the
      // stalk about its foot, and the three spread from one point.
      const stalk = pole(0.009, 0.014, tall, stem, { p: [0, tall / 2, 0] })
      const lean = index === 0 ? 0 : 0.24
      return placed(merged([stalk, ...florets]), { rot: [lean * 0.4, 0, [0, 1, -1][index]! * lean] })
    }),
  ).translate(0, -height, 0)

const cluster: Head = ({ petal, center }) =>
  merged(
    Array.from({ length: 11 }, (_, index) => {
      // Three levels: six around, four above them, one on top.
      const [level, count, place] = index < 6 ? [0, 6, index] : index < 10 ? [1, 4, index - 6] : [2, 1, 0]
      // Each level is turned half a radian past the one below, so that its balls don't line up
      // with those underneath. The second ball of the middle level gets π/2 + 0.5, about 2.07.
      const angle = (place / count) * Math.PI * 2 + level * 0.5
      const radius = [0.15, 0.09, 0][level]!
      return ruffle(
        0.085,
        4,
        0.12,
        index % 2 ? [center, shade(center, 0.2)] : [shade(petal, -0.1), shade(petal, 0.12)],
        {
          p: [radius * Math.cos(angle), [0, 0.075, 0.115][level]!, radius * Math.sin(angle)],
        },
      )
    }),
  )

/**
 * The full Record makes a bloom shape without a head a type error.
 */
const heads: Readonly<Record<BloomShape, Head>> = { disc, daisy, cup, ball: pompom, spike, cluster }

/** The flower with its head `height` above the ground. */
export const flowerHead = (colours: PlantColours, height: number): Shape =>
  softened(heads[colours.bloom](colours, height), 0.35).translate(0, height, 0)
