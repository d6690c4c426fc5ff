import type { SnapshotField } from '@/settings/defaultSettings.ts'

/** What friends may see on the Grove card, in the order in which the settings list it, and as a part of a sentence. */
export const snapshotFieldLabels = [
  { key: 'showUpWeek', label: 'Days I showed up this week', told: 'the days you showed up this week' },
  { key: 'shelf', label: 'My badge shelf', told: 'your badge shelf' },
  { key: 'since', label: 'The month I started', told: 'the month you started' },
  { key: 'focusWeekMinutes', label: 'Focus time this week', told: "this week's focus time" },
  { key: 'level', label: 'My level', told: 'your level' },
  { key: 'identity', label: 'What I am becoming', told: 'what you are becoming' },
  { key: 'habitsWeek', label: 'Habit check-ins this week', told: "this week's habit check-ins" },
] as const satisfies readonly {
  readonly key: SnapshotField
  readonly label: string
  readonly told: string
}[]

const list = new Intl.ListFormat('en-GB')

/** All that people who grow with me see, as my ticks stand now. */
export function whatFriendsSee(visibility: Readonly<Partial<Record<SnapshotField, boolean>>>): string {
  const more = snapshotFieldLabels.filter(({ key }) => visibility[key]).map(({ told }) => told)
  return `Friends see your name and face${more.length > 0 ? `, and ${list.format(more)}` : ' only'}. You choose in Settings.`
}
