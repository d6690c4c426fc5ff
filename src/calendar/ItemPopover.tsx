import { useEffect, useLayoutEffect, useRef, useState, type KeyboardEvent } from 'react'
import { createPortal } from 'react-dom'
import { SproutIcon } from '@/goals/SproutIcon.tsx'
import { Button, IconButton } from '@/ui/Button.tsx'
import { EmojiIcon } from '@/ui/EmojiIcon.tsx'
import { focusableIn } from '@/ui/focusable.ts'
import { X, type IconComponent } from '@/ui/icons.tsx'
import { windowRoom } from '@/ui/placement.ts'
import { useEscape } from '@/ui/useEscape.ts'
import styles from './ItemPopover.module.css'
import { placeItemPopover } from './popoverPlace.ts'

export type PopoverAction = {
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

export type ItemPopoverProps = PopoverContent & {
  readonly rect: DOMRect | null
  readonly onClose: () => void
}

const none: readonly never[] = []

function keepTabInside(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Tab') return
  const stops = focusableIn(event.currentTarget)
  const index = stops.indexOf(document.activeElement as HTMLElement)
  const next = event.shiftKey ? (index > 0 ? index - 1 : stops.length - 1) : (index + 1) % stops.length
  event.preventDefault()
  stops[next]?.focus()
}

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
  const box = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState<{ readonly left: number; readonly top: number } | null>(null)
  const shownLines = lines.filter(Boolean)
  const shownActions = actions.filter((action) => !action.hidden)
  useEscape(true, onClose)

  useLayoutEffect(() => {
    const { offsetWidth: width, offsetHeight: height } = box.current!
    setPlace(placeItemPopover(rect, { width, height }, windowRoom()))
  }, [rect, shownLines.length, shownActions.length])

  // Gives the focus back before a dialog that an action opens notes where it came from.
  const isPlaced = place !== null
  useLayoutEffect(() => {
    if (!isPlaced) return
    const before = document.activeElement as HTMLElement | null
    box.current?.focus({ preventScroll: true })
    return () => {
      if (before?.isConnected) before.focus({ preventScroll: true })
    }
  }, [isPlaced])

  const close = useRef(onClose)
  useEffect(() => {
    close.current = onClose
  })
  useEffect(() => {
    const onPress = (event: MouseEvent) => {
      if (!box.current?.contains(event.target as Node)) close.current()
    }
    // The press that opened the popover is still on its way.
    const timer = setTimeout(() => document.addEventListener('mousedown', onPress, true))
    return () => {
      clearTimeout(timer)
      document.removeEventListener('mousedown', onPress, true)
    }
  }, [])

  return createPortal(
    <div
      ref={box}
      role="dialog"
      aria-label={title}
      tabIndex={-1}
      className={styles.popover}
      style={place ?? { left: 0, top: 0, visibility: 'hidden' }}
      data-hue={color || 'blue'}
      onKeyDown={keepTabInside}
    >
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
