import { useLayoutEffect } from 'react'
import { useThree } from '@react-three/fiber'
import { PerspectiveCamera } from 'three'
import type { Point } from './cameraView.ts'
import { fieldOfView } from './fieldOfView.ts'

type SeeWholeProps = {
  /** Where the camera is at home, and what it looks at there. */
  readonly homePos: Point
  readonly target: Point
  /** What has to be seen from there. */
  readonly points: readonly Point[]
  /** The angle of the camera in a picture that is wide enough; degrees. */
  readonly fov: number
}

/** Opens the camera wider where the picture is too narrow for the whole place. */
export function SeeWhole({ homePos, target, points, fov }: SeeWholeProps) {
  const get = useThree((state) => state.get)
  const aspect = useThree(({ size }) => size.width / size.height)
  useLayoutEffect(() => {
    const { camera, invalidate } = get()
    if (!(camera instanceof PerspectiveCamera) || !(aspect > 0)) return
    camera.fov = fieldOfView(homePos, target, points, aspect, fov)
    camera.updateProjectionMatrix()
    invalidate()
  }, [get, homePos, target, points, aspect, fov])
  return null
}
