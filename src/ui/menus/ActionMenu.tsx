import { useMemo, useRef, useState, type KeyboardEvent, type ReactNode } from 'react'
import { MoreHorizontal } from '../icons/icons.tsx'
import { normalizeMenuItems, type MenuItem } from './menuItems.ts'
import { MenuPanel } from './MenuPanel.tsx'
import { menuRule, pointAt, pointRule, type Rect } from './placement.ts'
import { menuTrigger } from './menuTrigger.ts'

export { normalizeMenuItems } from './menuItems.ts'
export type { MenuAction, MenuItem, MenuOption, MenuSegments } from './menuItems.ts'

export type Anchor = { readonly rect: Rect } | { readonly x?: number; readonly y?: number }

export type ActionMenuProps = {
  readonly items: readonly MenuItem[]
  /** The accessible name of the trigger, and of a menu without a caption. */
  readonly label?: string
  /** Opens the menu at a rectangle or point, without a trigger, for as long as it is drawn. */
  readonly anchor?: Anchor | null | undefined
  /** Whenever the menu closes by itself. An anchored menu is then dropped by its owner. */
  readonly onClose?: (() => void) | undefined
  readonly caption?: string | undefined
  readonly triggerClassName?: string | undefined
  readonly triggerIcon?: ReactNode
  readonly align?: 'left' | 'right'
}

export function ActionMenu({
  items,
  label = 'More actions',
  anchor = null,
  onClose,
  caption,
  triggerClassName = menuTrigger,
  triggerIcon,
  align = 'right',
}: ActionMenuProps) {
  const trigger = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  const [byKeyboard, setByKeyboard] = useState(false)
  const shown = normalizeMenuItems(items)

  const place = useMemo(() => {
    const rule = menuRule(align === 'left' ? 'start' : 'end')
    if (!anchor) return { anchor: trigger, rule }
    return 'rect' in anchor
      ? { anchor: anchor.rect, rule }
      : { anchor: pointAt(anchor.x, anchor.y), rule: pointRule }
  }, [anchor, align])

  const openFromTrigger = (keyboard: boolean) => {
    setByKeyboard(keyboard)
    setOpen(true)
  }

  const panel = (anchor || open) && (
    <MenuPanel
      items={shown}
      name={caption || label}
      caption={caption}
      {...place}
      focusFirst={!anchor && byKeyboard}
      onClose={() => {
        setOpen(false)
        onClose?.()
      }}
    />
  )
  if (anchor) return panel

  return (
    <>
      <button
        ref={trigger}
        type="button"
        className={triggerClassName}
        aria-label={label}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={(event) => {
          event.stopPropagation()
          if (open) setOpen(false)
          else openFromTrigger(event.detail === 0)
        }}
        onKeyDown={(event: KeyboardEvent) => {
          if (event.key !== 'ArrowDown' || open) return
          event.preventDefault()
          event.stopPropagation()
          openFromTrigger(true)
        }}
      >
        {triggerIcon ?? <MoreHorizontal size={17} />}
      </button>
      {panel}
    </>
  )
}
