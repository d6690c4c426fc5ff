import { createElement } from 'react'
import { iconForEmoji } from './emoji.ts'
import { Sparkles } from './icons.tsx'
import type { IconProps } from './icons.tsx'

export interface EmojiIconProps extends IconProps {
  readonly e?: string | null | undefined
}

/** Draws the icon that stands for a stored emoji, by default as large as the text around it. */
export function EmojiIcon({ e, size = '1.15em', className = '', ...rest }: EmojiIconProps) {
  if (!e) return null
  return createElement(iconForEmoji(e) ?? Sparkles, {
    size,
    className: `app-emoji ${className}`.trimEnd(),
    ...rest,
  })
}
