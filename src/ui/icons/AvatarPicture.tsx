import type { ReactNode } from 'react'
import { mascotFor } from '../mascots/mascots.tsx'

type AvatarPictureProps = {
  /** A picture, or "mascot:" and the id of a mascot. */
  readonly value: string | null | undefined
  readonly fallback?: ReactNode
}

/** Pictures that stand in the value itself or come with the application. An address would tell others who looks at it. */
const isPicture = (value: string): boolean => /^(?:data:image\/|\.\/avatars\/)/.test(value)

/** Fills the round frame that its caller draws. */
export function AvatarPicture({ value, fallback = null }: AvatarPictureProps) {
  const mascot = mascotFor(value)
  if (mascot)
    return (
      <span role="img" aria-label={mascot.name} style={{ display: 'block', width: '100%', height: '100%' }}>
        {mascot.picture}
      </span>
    )
  if (!value || !isPicture(value)) return fallback
  return (
    <img src={value} alt="" draggable={false} style={{ width: '100%', height: '100%', objectFit: 'cover' }} />
  )
}
