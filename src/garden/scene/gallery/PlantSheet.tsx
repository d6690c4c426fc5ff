/*
 * Lays the garden's species out in columns and a fixed list of growth states in rows, in one
 * canvas with its own camera, lights and ground. The query string picks the hour, the species and
 * the field of view. In front of the rows, each column ends with a flower head in the rare tint
 * and a translucent sprout. Sway and sparkle are off, so that the plants hold still for
 * comparison.
 */
import { useState } from 'react'
import { growthStage } from '@/garden/model/growth.ts'
import { gardenSpecies } from '@/garden/model/species.ts'
import { rareTint } from '@/garden/model/vases.ts'
import { gardenLights } from '@/garden/page/scene/gardenLights.ts'
import type { Point } from '../camera/cameraView.ts'
import { OrbitCameraRig } from '../camera/OrbitCameraRig.tsx'
import { outlooks } from '../country/outlooks.ts'
import { GameCanvas } from '../GameCanvas.tsx'
import { AnimatedPlant } from '../plants/AnimatedPlant.tsx'
import { FlowerHead } from '../plants/FlowerHead.tsx'
import { GhostSprout } from '../plants/PlantModel.tsx'
import type { SceneHour } from '../sceneHour.ts'
import { SceneLights } from '../SceneLights.tsx'

const rows = [
  { fraction: 0.05 },
  { fraction: 0.2 },
  { fraction: 0.5 },
  { fraction: 0.82 },
  { fraction: 1 },
  { fraction: 0.5, thirsty: true },
  { fraction: 0.82, thirsty: true },
]
/**
 * Column 3 stands at x = 3.75 and row 6 at z = 12.6. The flower head follows at 14.7 and the ghost
 * at 16.17, still within the depth of 16.8.
 */
const [across, down] = [1.25, 2.1]
const farAway = { maxDistance: 90 }
const depth = down * (rows.length + 1)

/** Every plant at every age side by side: the place to see which one falls out of the family. */
export function PlantSheet() {
  const query = new URLSearchParams(location.search)
  // Has to be a key of both outlooks and gardenLights, because the cast checks nothing at run
  // time.
  const hour = (query.get('hour') ?? 'day') as SceneHour
  // `species=tulip,poppy` leaves two columns, in the order of gardenSpecies and not of the query.
  // Without the parameter every species is shown.
  const chosen = query.get('species')?.split(',')
  const species = gardenSpecies.filter(({ id }) => !chosen || chosen.includes(id))
  // State without a setter keeps one array for the life of the sheet, so that a new render doesn't
  // hand the camera a new target. Eight species would put it at x = 4.375, z = 8.4.
  const [target] = useState<Point>([((species.length - 1) * across) / 2, 0.4, depth / 2])
  // About 60 away from the target, well inside the limit of 90. From so far off, a narrow view of
  // 10 degrees shows front and back rows at nearly the same size.
  const [home] = useState<Point>([target[0], 30, target[2] + 52])
  return (
    <div style={{ height: '100vh' }}>
      <GameCanvas
        camera={{ position: home, fov: Number(query.get('fov') ?? 10) }}
        background={outlooks[hour].sky}
      >
        <OrbitCameraRig target={target} homePos={home} limits={farAway} />
        <SceneLights L={gardenLights[hour]} sunPos={[-8, 13, 9]} shadowRange={18} />
        <mesh receiveShadow rotation={[-Math.PI / 2, 0, 0]} position={[4, 0, 4]}>
          <planeGeometry args={[80, 80]} />
          <meshStandardMaterial color={outlooks[hour].grass} roughness={0.95} />
        </mesh>
        {species.map((sp, column) => (
          <group key={sp.id} position={[column * across, 0, 0]}>
            {rows.map(({ fraction, thirsty = false }, row) => (
              <group key={row} position={[0, 0, row * down]}>
                <AnimatedPlant
                  species={sp.id}
                  stage={growthStage(fraction)}
                  fraction={fraction}
                  thirsty={thirsty}
                  sway={false}
                  sparkle={false}
                  x={column}
                  z={row}
                />
              </group>
            ))}
            <group position={[0, 0, rows.length * down]}>
              <FlowerHead sp={{ ...sp, petal: rareTint(sp.petal), center: rareTint(sp.center) }} h={0.4} />
            </group>
            <group position={[0, 0, (rows.length + 0.7) * down]}>
              <GhostSprout species={sp.id} />
            </group>
          </group>
        ))}
      </GameCanvas>
    </div>
  )
}
