import type { SettingEntry, SettingInputs } from './settingEntry.ts'

export type { SettingEntry, SettingInputs } from './settingEntry.ts'

/** All rows in the order in which the page shows them and the palette finds them. */
export function buildSettingEntries(inputs: SettingInputs): SettingEntry[] {
  void inputs
  return []
}
