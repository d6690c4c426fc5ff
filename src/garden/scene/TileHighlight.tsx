type TileHighlightProps = {
  readonly x: number
  readonly z: number
  readonly w?: number
  readonly d?: number
  readonly color: string
  readonly opacity?: number
  readonly y?: number
  readonly inset?: number
}

const flat = [-Math.PI / 2, 0, 0] as const

/** A translucent square over w by d cells of the ground, from the cell (x, z) on. */
export const TileHighlight = ({
  x,
  z,
  w = 1,
  d = 1,
  color,
  opacity = 0.35,
  y = 0.03,
  inset = 0.06,
}: TileHighlightProps) => (
  <mesh position={[x + w / 2, y, z + d / 2]} rotation={flat} scale={[w - inset, d - inset, 1]}>
    <planeGeometry />
    <meshBasicMaterial color={color} transparent opacity={opacity} depthWrite={false} toneMapped={false} />
  </mesh>
)
