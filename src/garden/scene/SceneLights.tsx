import { useLayoutEffect } from 'react'
import { useThree } from '@react-three/fiber'
import type { Point } from './camera/cameraView.ts'

/** The light of one phase of the day. */
export type LightSet = {
  /** The colours that the sky and the ground throw on everything. */
  readonly hemi: readonly [sky: string, ground: string]
  readonly amb: number
  readonly sun: string
  readonly sunI: number
}

type SceneLightsProps = {
  readonly L: LightSet
  readonly sunPos: Point
  /** Texels along a side of the shadow map. */
  readonly shadowSize?: number
  /** How far the shadows reach from the middle of the scene, to each side. */
  readonly shadowRange?: number
}

/** Eyes grow used to the dusk: half the light still looks like more than half the brightness. */
const exposureFor = ({ amb, sunI }: LightSet): number => 1.25 * (3 / (0.8 * sunI + 1.5 * amb)) ** 0.6

export function SceneLights({ L, sunPos, shadowSize = 1024, shadowRange = 10 }: SceneLightsProps) {
  const get = useThree((state) => state.get)
  const exposure = exposureFor(L)
  useLayoutEffect(() => {
    get().gl.toneMappingExposure = exposure
    get().invalidate()
  }, [get, exposure])
  return (
    <>
      <hemisphereLight args={[L.hemi[0], L.hemi[1], L.amb]} />
      <ambientLight intensity={L.amb * 0.5} />
      <directionalLight
        key={shadowSize}
        castShadow
        position={sunPos}
        color={L.sun}
        intensity={L.sunI}
        shadow-mapSize={[shadowSize, shadowSize]}
        shadow-bias={-0.0005}
        shadow-radius={1.6}
      >
        <orthographicCamera
          attach="shadow-camera"
          args={[-shadowRange, shadowRange, shadowRange, -shadowRange, 0.5, 60]}
        />
      </directionalLight>
    </>
  )
}
