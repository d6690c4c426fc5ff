import { useContext, useEffect, useRef } from 'react'
import { CameraApiContext } from '../../scene/camera/cameraApi.ts'

/** Steps back to show the whole garden when it has grown. Stands behind the camera's rig. */
export function ShowNewLand({ blocks }: { readonly blocks: number }) {
  const camera = useContext(CameraApiContext)
  const shown = useRef(blocks)
  useEffect(() => {
    if (shown.current === blocks) return
    shown.current = blocks
    camera.current?.reset()
  }, [camera, blocks])
  return null
}
