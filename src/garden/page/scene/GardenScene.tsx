import { useMemo, useState } from 'react'
import type { DayPhase } from '@/dates/dayPhase.ts'
import { type LandBlock, landBlockBounds, type LandSite } from '../../model/land.ts'
import { homeCameraPosition, type Point } from '../../scene/camera/cameraView.ts'
import { cornersOf } from '../../scene/camera/fieldOfView.ts'
import { OrbitCameraRig } from '../../scene/camera/OrbitCameraRig.tsx'
import { accentColour } from '../../scene/accentColour.ts'
import { ShowGrowth } from '../../scene/camera/ShowGrowth.tsx'
import { SeeWhole } from '../../scene/camera/SeeWhole.tsx'
import { GameCanvas } from '../../scene/GameCanvas.tsx'
import type { CaptureRef } from '../../scene/SceneCapture.tsx'
import { SceneLights } from '../../scene/SceneLights.tsx'
import { prefersReducedMotion } from '../../shell/prefersReducedMotion.ts'
import { usePageVisible } from '../../shell/usePageVisible.ts'
import type { GardenPlay } from '../gardenPlay.ts'
import type { PlantView } from '../gardenWords.ts'
import { GardenGround } from './GardenGround.tsx'
import { gardenPalettes } from './gardenPalettes.ts'
import { GardenPlants } from './GardenPlants.tsx'
import { gardenCameraBounds } from './ground/groundSize.ts'
import { LandSites } from './LandSites.tsx'
import { PlantingPreview } from './PlantingPreview.tsx'
import { Sky } from './Sky.tsx'
import { SoilTiles } from './SoilTiles.tsx'
import { SwayTicker } from './SwayTicker.tsx'

const distances = { minDistance: 8, maxDistance: 36 }

const angle = 34

/** Looks at the middle of the garden, from further away the larger it is. */
function homeView(blocks: readonly LandBlock[]) {
  const { minX, maxX, minZ, maxZ } = landBlockBounds(blocks)
  const target: Point = [(minX + maxX + 1) / 2, 0.3, (minZ + maxZ + 1) / 2]
  const span = Math.max(maxX - minX, maxZ - minZ) + 1
  // With what stands round the beds.
  const corners = cornersOf({ minX: minX - 1.5, maxX: maxX + 2.5, minZ: minZ - 1.5, maxZ: maxZ + 2.5 }, 1)
  return { target, position: homeCameraPosition(target, 12 + 0.9 * span), corners }
}

type GardenSceneProps = {
  readonly play: GardenPlay
  readonly views: readonly PlantView[]
  readonly blocks: readonly LandBlock[]
  /** Where land can be bought now. */
  readonly sites: readonly LandSite[]
  readonly phase: DayPhase
  readonly captureRef: CaptureRef
}

export function GardenScene({ play, views, blocks, sites, phase, captureRef }: GardenSceneProps) {
  const palette = gardenPalettes[phase]
  const { target, position, corners } = useMemo(() => homeView(blocks), [blocks])
  const isVisible = usePageVisible()
  const [isCalm] = useState(prefersReducedMotion)
  const [accent] = useState(accentColour)
  const sway = isVisible && !isCalm
  return (
    <GameCanvas
      camera={{ position, fov: angle }}
      background={palette.sky}
      captureRef={captureRef}
      onPointerMissed={() => play.hover(null)}
    >
      <OrbitCameraRig
        target={target}
        homePos={position}
        limits={distances}
        bounds={gardenCameraBounds}
        persistKey="garden"
      />
      <SeeWhole homePos={position} target={target} points={corners} fov={angle} />
      <ShowGrowth size={blocks.length} />
      {sway && <SwayTicker />}
      <Sky sky={palette.sky} horizon={palette.horizon} />
      <fog attach="fog" args={[palette.horizon, 26, 95]} />
      <SceneLights L={palette} sunPos={[target[0] - 8, 13, target[2] + 7]} shadowRange={18} />
      <GardenGround blocks={blocks} palette={palette} />
      <SoilTiles play={play} blocks={blocks} views={views} />
      <GardenPlants play={play} views={views} sway={sway} />
      <PlantingPreview play={play} blocks={blocks} views={views} />
      <LandSites play={play} sites={sites} accent={accent} pale={palette.plot} />
    </GameCanvas>
  )
}
