import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import styles from './AppreciationBubble.module.css'

type AppreciationBubbleProps = {
  readonly message: string
  /** Seconds. */
  readonly duration?: number
}

/** A word of cheer that passes by itself and never takes a press. */
export function AppreciationBubble({ message, duration = 4 }: AppreciationBubbleProps) {
  return (
    <div role="status" className={`row name ${styles.bubble}`} style={{ animationDuration: `${duration}s` }}>
      <EmojiIcon e="✨" />
      <span>{message}</span>
      <EmojiIcon e="✨" />
    </div>
  )
}
