import type { PaletteGroup, PaletteItem } from './paletteItems.ts'

export const maxSettingRows = 6

/** Every word of the query stands somewhere in the text. */
export function matchesQuery(hay: string, query: string): boolean {
  const text = hay.toLowerCase()
  return query
    .trim()
    .toLowerCase()
    .split(/\s+/)
    .every((word) => text.includes(word))
}

type PaletteRows = {
  readonly go: readonly PaletteItem[]
  readonly actions: readonly PaletteItem[]
  readonly settings: readonly PaletteItem[]
}

/** The groups that have something to show, each in its own order. Settings are found only by a query. */
export function findPaletteGroups({ go, actions, settings }: PaletteRows, query: string): PaletteGroup[] {
  const found = (items: readonly PaletteItem[]) => items.filter(({ hay }) => matchesQuery(hay, query))
  const groups: readonly PaletteGroup[] = [
    { id: 'go', label: 'Go to', items: found(go) },
    { id: 'do', label: 'Do', items: found(actions) },
    {
      id: 'settings',
      label: 'Settings',
      items: query.trim() ? found(settings).slice(0, maxSettingRows) : [],
    },
  ]
  return groups.filter((group) => group.items.length > 0)
}
