/*
 * Draws one animated plant for each view and passes hovering and clicks on to `play` with the tile
 * the plant stands on. Growth comes down through the views, while each plant reads its own pulse
 * and sparkle from the store, so an effect on one plant does not render the rest.
 */
import { memo } from 'react'
import { useStore } from 'zustand'
import { isDragGesture } from '../../scene/camera/isDragGesture.ts'
import { AnimatedPlant } from '../../scene/plants/AnimatedPlant.tsx'
import type { GardenPlay } from '../gardenPlay.ts'
import type { PlantView } from '../gardenWords.ts'
import { soilTop } from './ground/soil.ts'

type GardenPlantsProps = {
  readonly play: GardenPlay
  readonly views: readonly PlantView[]
  readonly sway: boolean
}

export const GardenPlants = memo(function GardenPlants({ play, views, sway }: GardenPlantsProps) {
  return views.map((view) => <GardenPlantAt key={view.plant.id} play={play} view={view} sway={sway} />)
})

type GardenPlantAtProps = Omit<GardenPlantsProps, 'views'> & { readonly view: PlantView }

/** Answers the pointer as its tile does. */
const GardenPlantAt = memo(function GardenPlantAt({ play, view, sway }: GardenPlantAtProps) {
  const { plant, status } = view
  // A plant without a pulse reads 0.
  const pulseAt = useStore(play.state, ({ pulses }) => pulses[plant.id] ?? 0)
  const sparkle = useStore(play.state, ({ sparkles }) => sparkles.has(plant.id))
  const tile = { x: plant.x, z: plant.z }
  return (
    <group
      position={[plant.x + 0.5, soilTop, plant.z + 0.5]}
      onPointerMove={(event) => {
        // Without this the soil tile behind the plant would get the same event and could set the
        // hover to another tile.
        event.stopPropagation()
        play.hover(tile)
      }}
      onPointerOut={() => play.hover(null)}
      onClick={(event) => {
        event.stopPropagation()
        // Letting go after turning the camera also arrives as a click, and must not act on the
        // plant.
        if (!isDragGesture(event)) play.clickTile(tile)
      }}
    >
      <AnimatedPlant
        species={plant.species}
        stage={status.stage}
        fraction={status.fraction}
        thirsty={status.thirsty}
        sway={sway}
        x={plant.x}
        z={plant.z}
        pulseAt={pulseAt}
        sparkle={sparkle}
      />
    </group>
  )
})
