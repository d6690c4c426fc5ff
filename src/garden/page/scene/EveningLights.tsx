/*
 * Puts together the small lights of a dark garden: stars if asked for, a glow on the fence posts,
 * and the fireflies.
 */
import { seededRandom } from '@/random/seeded.ts'
import type { Triple } from '../../scene/shapes/shapes.ts'
import { Fireflies } from './Fireflies.tsx'
import { Glows } from '../../scene/country/Glows.tsx'
import { fencePosts } from './ground/fence.ts'

const starDistance = 70

function stars(): Triple[] {
  // The fixed seed gives the same sky on each call.
  const random = seededRandom(23)
  return Array.from({ length: 600 }, () => {
    const turn = random() * Math.PI * 2
    // An angle in radians, from about 2 to 60 degrees up, so no star sits on the horizon or
    // straight overhead.
    const rise = 0.04 + random()
    const flat = starDistance * Math.cos(rise)
    return [flat * Math.cos(turn), starDistance * Math.sin(rise), flat * Math.sin(turn)]
  })
}

/** What shines after the day's work, beside the lantern. */
export const EveningLights = ({ hasStars }: { readonly hasStars: boolean }) => (
  <>
    {hasStars && <Glows name="stars" places={stars} colour="#cfd6ff" size={1.1} />}
    <Glows
      name="fence"
      places={() => fencePosts().map(([x, , z]): Triple => [x, 0.92, z])}
      colour="#ff9f3d"
      size={2}
    />
    <Fireflies />
  </>
)
