import { EmojiIcon } from '../icons/EmojiIcon.tsx'
import styles from './EmojiChoices.module.css'

/** The icon of an item, out of a few. */
export const EmojiChoices = ({
  emojis,
  value,
  onChange,
}: {
  readonly emojis: readonly string[]
  readonly value: string
  readonly onChange: (emoji: string) => void
}) => (
  <div
    role="group"
    aria-label="Icon"
    className={styles.emojis}
    // In two rows.
    style={{ gridTemplateColumns: `repeat(${Math.ceil(emojis.length / 2)}, 34px)` }}
  >
    {emojis.map((emoji) => (
      <button
        key={emoji}
        type="button"
        aria-label="Choose icon"
        aria-pressed={emoji === value}
        onClick={() => onChange(emoji)}
      >
        <EmojiIcon e={emoji} size={19} />
      </button>
    ))}
  </div>
)
