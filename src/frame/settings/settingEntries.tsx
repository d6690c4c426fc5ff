import type { LaunchAtLogin } from '@bridge/appBridge.ts'
import type { AccountStatus } from '@bridge/status.ts'
import { accountRows } from '@/account/settingRows.tsx'
import { calendarRows } from '@/calendar/settingRows.tsx'
import { diaryRows } from '@/diary/settingRows.tsx'
import { focusRows } from '@/focus/settingRows.tsx'
import type { GroveValue } from '@/friends/groveStore.tsx'
import { groveRows } from '@/grove/settingRows.tsx'
import { rewardRows } from '@/rewards/settingRows.tsx'
import { withoutIdleReset } from '@/settings/rows/settingEntry.ts'
import { entryBlocks } from '@/settings/rows/entryBlocks.tsx'
import { generalRows, lookRows } from '@/settings/rows/generalRows.tsx'
import { notificationRows } from '@/settings/rows/notificationRows.tsx'
import type { SettingEntry, SettingInputs } from '@/settings/rows/settingEntry.ts'
import { soundRows } from '@/settings/rows/soundRows.tsx'
import { toolRows } from '@/settings/rows/toolRows.tsx'
import { taskRows } from '@/tasks/settingRows.tsx'
import { arrivalRows, dashboardRows } from '@/today/settingRows.tsx'
import type { SessionType } from '@/timer/timerTypes.ts'
import { wellnessRows } from '@/wellness/settingRows.tsx'
import { extensionRows, helpRows } from './frameRows.tsx'

export type AllInputs = SettingInputs & {
  /** Minutes of the focus timer, if it is set to that type. */
  readonly setDuration: (minutes: number, type: SessionType) => void
  readonly launch: LaunchAtLogin
  readonly onLaunch: (on: boolean) => void
  /** Missing counts as signed out. */
  readonly account?: AccountStatus
  readonly accountsAvailable?: boolean
  readonly grove: GroveValue
}

/** All rows in the order in which the page shows them and the palette finds them. */
export function buildSettingEntries({
  launch,
  onLaunch,
  account,
  accountsAvailable = false,
  grove,
  ...inputs
}: AllInputs): SettingEntry[] {
  const kit = { ...inputs, ...entryBlocks(inputs) }
  return [
    ...lookRows(kit),
    ...soundRows(kit),
    ...generalRows(launch, onLaunch, kit),
    ...arrivalRows(kit),
    ...accountRows(account, accountsAvailable),
    ...groveRows(grove, kit),
    ...focusRows(kit),
    ...wellnessRows(kit),
    ...notificationRows(kit),
    ...taskRows(kit),
    ...calendarRows(kit),
    ...dashboardRows(kit),
    ...rewardRows(kit),
    ...extensionRows(kit),
    ...diaryRows(kit),
    ...toolRows(account?.signedIn === true, kit),
    ...helpRows(kit),
  ].map(withoutIdleReset)
}
