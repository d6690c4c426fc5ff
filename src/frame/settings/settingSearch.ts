import type { SettingEntry } from '@/settings/rows/settingEntry.ts'
import { settingsGroups, type SettingsGroup } from '@/settings/rows/settingsGroups.ts'

export type SettingsBlock = { readonly group: SettingsGroup; readonly entries: readonly SettingEntry[] }

/** The rows that hold the text as one piece, by group. The text may run on from a title into its description. */
export function findSettings(entries: readonly SettingEntry[], text: string): SettingsBlock[] {
  const query = text.trim().toLowerCase()
  const found = entries.filter(({ title, desc, keywords }) =>
    `${title} ${desc} ${keywords}`.toLowerCase().includes(query),
  )
  return settingsGroups
    .map((group) => ({ group, entries: found.filter((entry) => entry.group === group.id) }))
    .filter((block) => block.entries.length > 0)
}

/** Rows that begin a new card on a group's page: related settings stand together. */
const cardStarts = new Set([
  'timefmt',
  'sidebar-mode',
  'spellcheck',
  'arrival',
  'sound-focus',
  'grove-approve',
  'grove-visible',
  'grove-rotate',
  'music-on',
  'breaks',
  'wind',
  'read-voice',
  'motivate',
  'quiet',
  'work-hours',
  'momentum',
  'ext-sidebar',
  'shortcuts',
  'about',
])

export function cardsOf(entries: readonly SettingEntry[]): SettingEntry[][] {
  const cards: SettingEntry[][] = []
  for (const entry of entries) {
    const card = cards.at(-1)
    if (card && !cardStarts.has(entry.id)) card.push(entry)
    else cards.push([entry])
  }
  return cards
}
