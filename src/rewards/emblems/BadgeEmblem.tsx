import { emblemBox } from './drawing.ts'
import { emblemPaths } from './emblemPaths.ts'

type BadgeEmblemProps = {
  readonly id: string
  readonly size?: number
}

/** A badge's motif in the colour of the text around it; the frame shows how rare it is. */
export const BadgeEmblem = ({ id, size = 34 }: BadgeEmblemProps) => (
  <svg {...emblemBox} width={size} height={size} fill="none" stroke="currentColor">
    {emblemPaths[id]?.map((path, index) => (
      <path key={index} d={path} />
    ))}
  </svg>
)
