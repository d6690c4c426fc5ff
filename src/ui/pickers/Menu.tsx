import { ActionMenu, type MenuAction, type MenuItem } from '../menus/ActionMenu.tsx'

type MenuEntry = Omit<MenuAction, 'onSelect' | 'onClick'> & { readonly onClick: () => void }

export type MenuProps = {
  readonly items: readonly MenuEntry[]
  readonly label?: string
  readonly align?: 'left' | 'right'
}

/** The shown entries, with a line above each one that destroys something. */
export function menuItems(entries: readonly MenuEntry[]): readonly MenuItem[] {
  return entries
    .filter((entry) => !entry.hidden)
    .flatMap(({ onClick, ...entry }, index): MenuItem[] => {
      const item = { ...entry, onSelect: onClick }
      return entry.danger && index > 0 ? ['divider', item] : [item]
    })
}

/** The more-actions button of cards and headers. */
export function Menu({ items, label = 'More actions', align = 'right' }: MenuProps) {
  return <ActionMenu items={menuItems(items)} label={label} align={align} />
}
