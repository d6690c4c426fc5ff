import type { IconSlot } from '../icons/iconSlot.tsx'

export type MenuAction = {
  readonly type?: undefined
  readonly label: string
  readonly icon?: IconSlot
  readonly onSelect?: (() => unknown) | undefined
  /** Runs when there is no `onSelect`. */
  readonly onClick?: (() => unknown) | undefined
  readonly disabled?: boolean | undefined
  readonly danger?: boolean | undefined
  /** Given at all, the item announces on or off. */
  readonly checked?: boolean | undefined
  readonly hint?: string | undefined
  readonly hidden?: boolean | undefined
}

export type MenuOption = {
  readonly value: string | number | null
  readonly label: string
  /** Any CSS colour. */
  readonly color?: string | undefined
}

export type MenuSegments = {
  readonly type: 'segmented'
  readonly label: string
  readonly options: readonly MenuOption[]
  readonly value: MenuOption['value'] | undefined
  // A method, so that a caller may take only the values that its own options hold.
  onChange(value: MenuOption['value']): unknown
  readonly hidden?: boolean | undefined
}

/** Names the items that follow it. */
export type MenuHeading = { readonly type: 'heading'; readonly label: string; readonly hidden?: boolean }

export type ShownMenuItem = MenuAction | MenuSegments | MenuHeading | 'divider'
export type MenuItem = ShownMenuItem | null | undefined | false

/** Without empty and hidden entries, and with dividers only between two others. */
export function normalizeMenuItems(items: readonly MenuItem[]): ShownMenuItem[] {
  const shown: ShownMenuItem[] = []
  for (const item of items) {
    if (!item || (item !== 'divider' && item.hidden)) continue
    if (item === 'divider' && (shown.length === 0 || shown.at(-1) === 'divider')) continue
    shown.push(item)
  }
  if (shown.at(-1) === 'divider') shown.pop()
  return shown
}

/** The place of the first label after `current` that begins with the typed text, else with its last character. */
export function findByTyping(labels: readonly string[], current: number, typed: string): number {
  const order = labels.map((_, step) => (current + 1 + step) % labels.length)
  const beginsWith = (text: string) =>
    order.find((index) => labels[index]?.toLowerCase().startsWith(text)) ?? -1
  const found = beginsWith(typed)
  return found >= 0 ? found : beginsWith(typed.slice(-1))
}
