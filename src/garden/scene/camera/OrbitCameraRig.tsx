/*
 * Connects the scene's camera and canvas to the orbit controls, and shares their api through
 * CameraApiContext. One effect starts the rig and stops it again when one of its inputs changes.
 * The other passes key presses to the same api by way of cameraActions, so keys and buttons do the
 * same things.
 */
import { useContext, useEffect, useLayoutEffect } from 'react'
import { useThree } from '@react-three/fiber'
import { isGameKey } from '@/garden/shell/useGameKeys.ts'
import { useLatest } from '@/ui/page/useLatest.ts'
import { CameraApiContext } from './cameraApi.ts'
import { cameraActions } from './cameraActions.ts'
import { cameraLimits, type CameraLimits, type GroundBounds, type Point } from './cameraView.ts'
import { startOrbitRig } from './orbitRig.ts'

type OrbitCameraRigProps = {
  /** Keep this array and `homePos` between redraws: with another one the controls are built anew. */
  readonly target: Point
  readonly homePos?: Point
  readonly limits?: Partial<CameraLimits>
  readonly bounds?: GroundBounds
  readonly enabled?: boolean
  /** Whether the key R brings the first view back. */
  readonly resetKey?: boolean
  /** Remembers the view on this PC under this name. */
  readonly persistKey?: string
}

/** Lets the user look around the scene with the pointer, the wheel and the keys. Draws nothing. */
export function OrbitCameraRig({
  target,
  homePos,
  limits,
  bounds,
  enabled = true,
  resetKey = true,
  persistKey,
}: OrbitCameraRigProps) {
  const camera = useThree((state) => state.camera)
  const element = useThree((state) => state.gl.domElement)
  const invalidate = useThree((state) => state.invalidate)
  const apiRef = useContext(CameraApiContext)
  // Read through a reference, so that a change of this setting does not register the key listener
  // again.
  const resetKeyNow = useLatest(resetKey)

  // Taken apart into numbers, which the effect compares by value: a caller may pass new but equal
  // limits or bounds on each redraw without restarting the rig.
  const { minDistance, maxDistance, minPolar, maxPolar, panPad } = { ...cameraLimits, ...limits }
  // Without bounds the target may move panPad to each side: from x = 3 with the default of 4,
  // between -1 and 7.
  const minX = bounds?.minX ?? target[0] - panPad
  const maxX = bounds?.maxX ?? target[0] + panPad
  const minZ = bounds?.minZ ?? target[2] - panPad
  const maxZ = bounds?.maxZ ?? target[2] + panPad

  useLayoutEffect(() => {
    const rig = startOrbitRig({
      camera,
      element,
      requestFrame: () => invalidate(),
      target,
      homePos,
      limits: { minDistance, maxDistance, minPolar, maxPolar },
      bounds: { minX, maxX, minZ, maxZ },
      enabled,
      persistKey,
    })
    apiRef.current = rig.api
    return () => {
      // Emptied before the rig stops, so that no button or key reaches the api of a stopped rig.
      apiRef.current = null
      rig.stop()
    }
  }, [
    camera,
    element,
    invalidate,
    apiRef,
    target,
    homePos,
    minDistance,
    maxDistance,
    minPolar,
    maxPolar,
    minX,
    maxX,
    minZ,
    maxZ,
    enabled,
    persistKey,
  ])

  useEffect(() => {
    // Only the keys are dropped here; the rig above still starts, and is told that it is not
    // enabled.
    if (!enabled) return
    const onKey = (event: KeyboardEvent) => {
      if (!isGameKey(event)) return
      // The comparison is exact, which is why the actions list both cases of a letter.
      const action = cameraActions.find(({ keys }) => keys.includes(event.key))
      if (!apiRef.current || !action || (action.id === 'reset' && !resetKeyNow.current)) return
      action.run(apiRef.current)
    }
    window.addEventListener('keydown', onKey)
    return () => window.removeEventListener('keydown', onKey)
  }, [enabled, apiRef, resetKeyNow])

  return null
}
