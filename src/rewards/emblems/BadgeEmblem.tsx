import { emblemBox } from './drawing.ts'
import { emblemPaths } from './emblemPaths.ts'

type BadgeEmblemProps = {
  readonly id: string
  readonly size?: number
}

// Ids also come from other PCs.
const motifOf = (id: string) => (Object.hasOwn(emblemPaths, id) ? emblemPaths[id]! : [])

/** A badge's motif in the colour of the text around it; the frame shows how rare it is. */
export const BadgeEmblem = ({ id, size = 34 }: BadgeEmblemProps) => (
  <svg {...emblemBox} width={size} height={size} fill="none" stroke="currentColor">
    {motifOf(id).map((path, index) => (
      <path key={index} d={path} />
    ))}
  </svg>
)
