/*
 * Assembles the garden's 3D view from the land, the plants, the sites for sale and the hour. The
 * hour picks the lights and the sky, and the blocks decide where the camera starts and looks.
 * Hovering, clicks and the chosen site all go through `play`, which the soil, the plants, the
 * preview and the sites share, so they respond to one another without passing props between them.
 */
import { useMemo, useState } from 'react'
import type { LandBlock, LandSite } from '../../model/land.ts'
import { OrbitCameraRig } from '../../scene/camera/OrbitCameraRig.tsx'
import { accentColour } from '../../scene/accentColour.ts'
import { ShowGrowth } from '../../scene/camera/ShowGrowth.tsx'
import { SeeWhole } from '../../scene/camera/SeeWhole.tsx'
import { GameCanvas } from '../../scene/GameCanvas.tsx'
import type { CaptureRef } from '../../scene/SceneCapture.tsx'
import { clearing } from '../../scene/country/clearing.ts'
import { outlooks } from '../../scene/country/outlooks.ts'
import type { SceneHour } from '../../scene/sceneHour.ts'
import { SceneLights } from '../../scene/SceneLights.tsx'
import { prefersReducedMotion } from '../../shell/prefersReducedMotion.ts'
import { usePageVisible } from '../../shell/usePageVisible.ts'
import type { GardenPlay } from '../gardenPlay.ts'
import type { PlantView } from '../gardenWords.ts'
import { GardenGround } from './GardenGround.tsx'
import { gardenLights } from './gardenLights.ts'
import { GardenPlants } from './GardenPlants.tsx'
import { gardenAngle, gardenView } from './gardenView.ts'
import { LandSites } from './LandSites.tsx'
import { PlantingPreview } from './PlantingPreview.tsx'
import { SoilTiles } from './SoilTiles.tsx'
import { SwayTicker } from './SwayTicker.tsx'

/**
 * Kept outside the component so the camera rig gets the same object on each render.
 */
const distances = { minDistance: 8, maxDistance: 36 }

type GardenSceneProps = {
  readonly play: GardenPlay
  readonly views: readonly PlantView[]
  readonly blocks: readonly LandBlock[]
  /** Where land can be bought now. */
  readonly sites: readonly LandSite[]
  readonly hour: SceneHour
  readonly captureRef: CaptureRef
}

export function GardenScene({ play, views, blocks, sites, hour, captureRef }: GardenSceneProps) {
  const light = gardenLights[hour]
  // The rig and SeeWhole both work from these values, so they keep their identity until the land
  // changes.
  const { target, position, corners } = useMemo(() => gardenView(blocks), [blocks])
  const isVisible = usePageVisible()
  // Passed as an initializer, so the preference is read once, on mount; a later change shows only
  // after a remount. The accent colour below works the same way.
  const [isCalm] = useState(prefersReducedMotion)
  const [accent] = useState(accentColour)
  // Both mounts the ticker that asks for frames and tells the plants to move, so a hidden page or
  // a wish for less motion stops the two together.
  const sway = isVisible && !isCalm
  return (
    <GameCanvas
      camera={{ position, fov: gardenAngle }}
      background={outlooks[hour].sky}
      captureRef={captureRef}
      onPointerMissed={() => play.hover(null)}
    >
      <OrbitCameraRig
        target={target}
        homePos={position}
        limits={distances}
        bounds={clearing}
        persistKey="garden"
      />
      <SeeWhole homePos={position} target={target} points={corners} fov={gardenAngle} />
      <ShowGrowth size={blocks.length} />
      {sway && <SwayTicker />}
      <SceneLights L={light} sunPos={[target[0] - 8, light.sunHeight, target[2] + 7]} shadowRange={18} />
      <GardenGround blocks={blocks} lamp={light.lamp} hour={hour} />
      <SoilTiles play={play} blocks={blocks} views={views} />
      <GardenPlants play={play} views={views} sway={sway} />
      <PlantingPreview play={play} blocks={blocks} views={views} />
      <LandSites play={play} sites={sites} accent={accent} pale={outlooks[hour].pale} />
    </GameCanvas>
  )
}
