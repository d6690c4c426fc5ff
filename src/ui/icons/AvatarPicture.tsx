import type { ReactNode } from 'react'

type AvatarPictureProps = {
  /** A picture source, or "mascot:" and the id of a mascot. */
  readonly value: string | null | undefined
  readonly fallback: ReactNode
}

/** Fills the round frame that its caller draws. */
export function AvatarPicture({ value, fallback }: AvatarPictureProps) {
  // There are no mascot pictures yet; as an address the value would show a broken image.
  if (!value || value.startsWith('mascot:')) return fallback
  return (
    <img src={value} alt="" draggable={false} style={{ width: '100%', height: '100%', objectFit: 'cover' }} />
  )
}
