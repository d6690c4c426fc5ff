import type { IconComponent } from '@/ui/icons.tsx'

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

export function CalendarItemPopover(_props: ItemPopoverProps) {
  return null
}
