import type { SnapshotField } from '@/settings/defaultSettings.ts'

/** What friends may see on the Grove card, in the order in which the settings list it. */
export const snapshotFieldLabels = [
  { key: 'showUpWeek', label: 'Days I showed up this week' },
  { key: 'shelf', label: 'My badge shelf' },
  { key: 'since', label: 'The month I started' },
  { key: 'focusWeekMinutes', label: 'Focus time this week' },
  { key: 'level', label: 'My level' },
  { key: 'identity', label: 'What I am becoming' },
  { key: 'habitsWeek', label: 'Habit check-ins this week' },
] as const satisfies readonly { readonly key: SnapshotField; readonly label: string }[]
