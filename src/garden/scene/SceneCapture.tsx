import { useLayoutEffect, type RefObject } from 'react'
import { useThree } from '@react-three/fiber'

/** Answers the scene as a JPEG data address, or null when there is none to be had. */
export type CaptureRef = RefObject<(() => string | null) | null>

/** Fills the reference for as long as the scene stands. */
export function SceneCapture({ captureRef }: { readonly captureRef: CaptureRef }) {
  const get = useThree((state) => state.get)
  useLayoutEffect(() => {
    captureRef.current = () => {
      const { gl, scene, camera } = get()
      try {
        if (gl.getContext().isContextLost()) return null
        gl.render(scene, camera)
        return gl.domElement.toDataURL('image/jpeg', 0.8)
      } catch {
        return null
      }
    }
    return () => {
      captureRef.current = null
    }
  }, [captureRef, get])
  return null
}
