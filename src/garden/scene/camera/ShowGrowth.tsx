import { useContext, useEffect, useRef } from 'react'
import { CameraApiContext } from './cameraApi.ts'

/** Steps back to show the whole place when it has grown. Stands behind the camera's rig. */
export function ShowGrowth({ size }: { readonly size: number }) {
  const camera = useContext(CameraApiContext)
  const shown = useRef(size)
  useEffect(() => {
    if (shown.current === size) return
    shown.current = size
    camera.current?.reset()
  }, [camera, size])
  return null
}
