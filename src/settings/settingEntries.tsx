import { accountEntries } from './accountEntries.tsx'
import { entryBlocks, withoutIdleReset } from './entryBlocks.tsx'
import { focusEntries } from './focusEntries.tsx'
import { generalEntries, lookEntries } from './generalEntries.tsx'
import { groveEntries } from './groveEntries.tsx'
import { notificationEntries } from './notificationEntries.tsx'
import { sectionEntries } from './sectionEntries.tsx'
import type { SettingEntry, SettingInputs } from './settingEntry.ts'
import { soundEntries } from './soundEntries.tsx'
import { toolEntries } from './toolEntries.tsx'

export type { SettingEntry, SettingInputs } from './settingEntry.ts'

/** All rows in the order in which the page shows them and the palette finds them. */
export function buildSettingEntries(inputs: SettingInputs): SettingEntry[] {
  const blocks = entryBlocks(inputs)
  return [
    ...lookEntries(inputs),
    ...soundEntries(inputs, blocks),
    ...generalEntries(inputs, blocks),
    ...accountEntries(inputs),
    ...groveEntries(inputs, blocks),
    ...focusEntries(inputs, blocks),
    ...notificationEntries(inputs, blocks),
    ...sectionEntries(inputs, blocks),
    ...toolEntries(inputs, blocks),
  ].map(withoutIdleReset)
}
