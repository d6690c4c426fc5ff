import { useEffect } from 'react'
import { useThree } from '@react-three/fiber'

/** Shows a hand over something in the scene that can be pressed. */
export function useCursor(isPointed: boolean): void {
  const get = useThree((state) => state.get)
  useEffect(() => {
    if (!isPointed) return undefined
    const { style } = get().gl.domElement
    style.cursor = 'pointer'
    return () => {
      style.cursor = ''
    }
  }, [get, isPointed])
}
