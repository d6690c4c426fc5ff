import { Sparkles } from './icons.tsx'
import type { IconProps } from './icons.tsx'

export interface EmojiIconProps extends IconProps {
  readonly e?: string | null | undefined
}

export function EmojiIcon({ e, size = '1.15em', className = '', ...rest }: EmojiIconProps) {
  if (!e) return null
  return <Sparkles size={size} className={`app-emoji ${className}`.trimEnd()} {...rest} />
}
