/*
 * Shows a card anchored to a rectangle, with a title, optional lines of text and a row of action
 * buttons. Callers describe the content as plain data, and the component filters it before
 * rendering, so a caller can pass empty lines and hidden actions instead of building its lists
 * conditionally. It holds no state: closing goes through `onClose`, which the owner must answer by
 * no longer rendering it.
 */
import { SproutIcon } from '@/habits/SproutIcon.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { X, type IconComponent } from '@/ui/icons/icons.tsx'
import { cardRule } from '@/ui/menus/placement.ts'
import { Popover } from '@/ui/menus/Popover.tsx'
import styles from './ItemPopover.module.css'

type PopoverAction = {
  /**
   * Also the React key of the button, so the labels of the shown actions must differ.
   */
  readonly label: string
  readonly icon: IconComponent
  readonly onClick: () => void
  readonly primary?: boolean
  readonly danger?: boolean
  readonly hidden?: boolean
  /**
   * Set for an action after which the card should stay; otherwise a click closes it.
   */
  readonly keepOpen?: boolean
}

/** What the popover says of an item or a day. */
export type PopoverContent = {
  readonly title: string
  /**
   * Null, missing and empty all fall back to blue.
   */
  readonly color?: string | null | undefined
  readonly emoji?: string | null | undefined
  readonly glyph?: 'sprout' | undefined
  /** Empty lines are left out. */
  readonly lines?: readonly string[]
  readonly actions?: readonly PopoverAction[]
}

type ItemPopoverProps = PopoverContent & {
  readonly rect: DOMRect | null
  readonly onClose: () => void
}

/**
 * One array serves as the default of both lists; its `never` elements fit either type.
 */
const none: readonly never[] = []

export function CalendarItemPopover({
  rect,
  title,
  color,
  emoji,
  glyph,
  lines = none,
  actions = none,
  onClose,
}: ItemPopoverProps) {
  // Filtering comes before the length checks below, so a list of nothing but empty lines leaves no
  // empty block behind.
  const shownLines = lines.filter(Boolean)
  const shownActions = actions.filter((action) => !action.hidden)

  return (
    <Popover
      role="dialog"
      aria-label={title}
      anchor={rect}
      rule={cardRule}
      className={styles.popover}
      data-hue={color || 'blue'}
      onClose={onClose}
    >
      <div className={styles.head}>
        <span className={styles.swatch} />
        <strong className={`clamp grow ${styles.title}`}>
          {glyph === 'sprout' && <SproutIcon size={15} progress={1} />} <EmojiIcon e={emoji} /> {title}
        </strong>
        <IconButton
          label="Close"
          icon={X}
          size="sm"
          tooltip={false}
          className={styles.close}
          onClick={onClose}
        />
      </div>
      {shownLines.length > 0 && (
        <div className={`column ${styles.lines}`}>
          {shownLines.map((line, index) => (
            <p key={index}>{line}</p>
          ))}
        </div>
      )}
      {shownActions.length > 0 && (
        <div className={`wrap ${styles.actions}`}>
          {shownActions.map(({ label, icon, primary, danger, keepOpen, onClick }) => (
            <Button
              key={label}
              size="sm"
              variant={primary ? 'primary' : 'quiet'}
              icon={icon}
              className={danger ? styles.danger : undefined}
              onClick={() => {
                // The action starts before the card closes. Its result is not awaited, so an
                // asynchronous action goes on after the card is gone.
                onClick()
                if (!keepOpen) onClose()
              }}
            >
              {label}
            </Button>
          ))}
        </div>
      )}
    </Popover>
  )
}
