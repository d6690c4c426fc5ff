/*
 * Offers emojis as toggle buttons, where two emojis count as the same choice if they map to the
 * same icon. That comparison both thins out the list and marks the pressed button.
 */
import { iconForEmoji } from '../icons/emoji.ts'
import { EmojiIcon } from '../icons/EmojiIcon.tsx'
import styles from './EmojiChoices.module.css'

const looksLike = (emoji: string, other: string) => iconForEmoji(emoji) === iconForEmoji(other)

/** The icon of an item, out of a few. Emojis that are drawn alike are offered once. */
export function EmojiChoices({
  emojis,
  value,
  onChange,
}: {
  readonly emojis: readonly string[]
  readonly value: string
  readonly onChange: (emoji: string) => void
}) {
  // Keeps an emoji if it is the first with its icon: when A and B share one, B finds A and drops
  // out. A stored B still marks A as pressed. Five left over make three columns, so rows of three
  // and two.
  const offered = emojis.filter((emoji) => emoji === emojis.find((other) => looksLike(emoji, other)))
  return (
    <div
      role="group"
      aria-label="Icon"
      className={styles.emojis}
      // In two rows.
      style={{ gridTemplateColumns: `repeat(${Math.ceil(offered.length / 2)}, 34px)` }}
    >
      {offered.map((emoji) => (
        <button
          key={emoji}
          type="button"
          className="centred"
          aria-label="Choose icon"
          aria-pressed={looksLike(emoji, value)}
          onClick={() => onChange(emoji)}
        >
          <EmojiIcon e={emoji} size={19} />
        </button>
      ))}
    </div>
  )
}
