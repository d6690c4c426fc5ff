/*
 * Shows a ghost sprout and a tinted tile under the pointer while the plant tool holds a seed,
 * green where planting is allowed and red where it is not.
 */
import { useStore } from 'zustand'
import { checkPlantSite, type LandBlock, landTiles } from '../../model/land.ts'
import { GhostSprout } from '../../scene/plants/PlantModel.tsx'
import { TileHighlight } from '../../scene/TileHighlight.tsx'
import type { GardenPlay } from '../gardenPlay.ts'
import type { PlantView } from '../gardenWords.ts'
import { soilTop } from './ground/soil.ts'

type PlantingPreviewProps = {
  readonly play: GardenPlay
  readonly blocks: readonly LandBlock[]
  readonly views: readonly PlantView[]
}

/** The sprout that a click would plant. */
export function PlantingPreview({ play, blocks, views }: PlantingPreviewProps) {
  const hover = useStore(play.state, (state) => state.hover)
  // Folds tool and seed into one value, so changing seeds under another tool renders nothing.
  const seed = useStore(play.state, (state) => (state.tool === 'plant' ? state.seed : null))
  const plants = views.map(({ plant }) => plant)
  // A tile that already has a plant shows no preview at all, rather than a red one.
  if (!hover || !seed || plants.some(({ x, z }) => x === hover.x && z === hover.z)) return null
  const { ok } = checkPlantSite({ ...hover, plants, tiles: landTiles(blocks) })
  return (
    <>
      <group position={[hover.x + 0.5, soilTop, hover.z + 0.5]}>
        <GhostSprout species={seed} />
      </group>
      <TileHighlight {...hover} y={soilTop + 0.035} opacity={0.5} color={ok ? '#7ccf6f' : '#e2604c'} />
    </>
  )
}
