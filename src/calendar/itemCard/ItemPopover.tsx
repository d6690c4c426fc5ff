import { createPortal } from 'react-dom'
import { SproutIcon } from '@/habits/SproutIcon.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { X, type IconComponent } from '@/ui/icons/icons.tsx'
import styles from './ItemPopover.module.css'
import { placeItemPopover } from './popoverPlace.ts'
import { useAnchoredCard } from './useAnchoredCard.ts'

type PopoverAction = {
  readonly label: string
  readonly icon: IconComponent
  readonly onClick: () => void
  readonly primary?: boolean
  readonly danger?: boolean
  readonly hidden?: boolean
  readonly keepOpen?: boolean
}

/** What the popover says of an item or a day. */
export type PopoverContent = {
  readonly title: string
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
  const shownLines = lines.filter(Boolean)
  const shownActions = actions.filter((action) => !action.hidden)
  const card = useAnchoredCard({
    rect,
    placeAt: placeItemPopover,
    content: shownLines.length * 100 + shownActions.length,
    onClose,
  })

  return createPortal(
    <div {...card} aria-label={title} className={styles.popover} data-hue={color || 'blue'}>
      <div className={styles.head}>
        <span className={styles.swatch} />
        <strong className={styles.title}>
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
        <div className={styles.lines}>
          {shownLines.map((line, index) => (
            <p key={index}>{line}</p>
          ))}
        </div>
      )}
      {shownActions.length > 0 && (
        <div className={styles.actions}>
          {shownActions.map(({ label, icon, primary, danger, keepOpen, onClick }) => (
            <Button
              key={label}
              size="sm"
              variant={primary ? 'primary' : 'quiet'}
              icon={icon}
              className={danger ? styles.danger : undefined}
              onClick={() => {
                onClick()
                if (!keepOpen) onClose()
              }}
            >
              {label}
            </Button>
          ))}
        </div>
      )}
    </div>,
    document.body,
  )
}
