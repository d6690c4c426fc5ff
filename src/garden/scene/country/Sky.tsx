/*
 * Builds a dome seen from within, whose vertex colours run from the horizon colour up to the sky
 * colour. It ignores fog, which would otherwise hide it, and writes no depth.
 */
import { useMemo } from 'react'
import { BackSide, BufferAttribute, Color, SphereGeometry } from 'three'

const radius = 78

type SkyProps = {
  readonly sky: string
  readonly horizon: string
}

/** Lighter towards the ground on every side, with the garden in its middle. */
export function Sky({ sky, horizon }: SkyProps) {
  const dome = useMemo(() => {
    const shape = new SphereGeometry(radius, 24, 32)
    const corners = shape.getAttribute('position')
    const colours = new Float32Array(corners.count * 3)
    const [low, high] = [new Color(horizon), new Color(sky)]
    const mixed = new Color()
    for (let corner = 0; corner < corners.count; corner += 1) {
      // Mirrored below the horizon. The sky colour is reached at 1 / 2.2, about 0.45 of the radius
      // or 35 units up.
      const height = Math.abs(corners.getY(corner)) / radius
      mixed.lerpColors(low, high, Math.min(1, height * 2.2)).toArray(colours, corner * 3)
    }
    shape.setAttribute('color', new BufferAttribute(colours, 3))
    return shape
  }, [sky, horizon])
  return (
    <mesh geometry={dome}>
      <meshBasicMaterial vertexColors side={BackSide} fog={false} toneMapped={false} depthWrite={false} />
    </mesh>
  )
}
