import type { ReactNode } from 'react'
import type { IconComponent } from './icons.tsx'

/** An icon of the set (`Plus`), which the control sizes itself, or any drawn content (`<EmojiIcon e="🌱" />`). */
export type IconSlot = IconComponent | ReactNode

export function drawIcon(icon: IconSlot, size: number): ReactNode {
  if (typeof icon !== 'function') return icon
  const Icon = icon
  return <Icon size={size} />
}
