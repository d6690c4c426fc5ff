import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { normalizeEmoji } from '@/ui/icons/emoji.ts'
import { SproutIcon } from './SproutIcon.tsx'

type HabitGlyphProps = {
  readonly emoji: string | null | undefined
  readonly size?: number
  /** How far the sprout of a habit without an emoji of its own has grown, 0 to 1. */
  readonly progress?: number
  readonly emojiSize?: number
}

/** A habit's icon, drawn the same way on every screen. */
export function HabitGlyph({ emoji, size = 18, progress = 0, emojiSize = size }: HabitGlyphProps) {
  const drawn = normalizeEmoji(emoji)
  if (!drawn || drawn === '🌱') return <SproutIcon size={size} progress={progress} />
  return (
    <span style={{ fontSize: emojiSize, lineHeight: 1 }}>
      <EmojiIcon e={drawn} />
    </span>
  )
}
