import { useEffect } from 'react'
import { useThree } from '@react-three/fiber'

/** Shows a hand over something in the scene that can be pressed. */
export function useCursor(isPointed: boolean): void {
  const element = useThree((state) => state.gl.domElement)
  useEffect(() => {
    if (!isPointed) return undefined
    element.style.cursor = 'pointer'
    return () => {
      element.style.cursor = ''
    }
  }, [element, isPointed])
}
