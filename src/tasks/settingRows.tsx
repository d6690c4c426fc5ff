import { inGroup, type SettingEntry, type SettingKit } from '@/settings/rows/settingEntry.ts'
import { listRow, switchRow } from '@/settings/rows/valueRows.tsx'

export function taskRows({ settings, setting }: SettingKit): SettingEntry[] {
  return inGroup('sections', [
    {
      id: 'autodel',
      title: 'Tidy finished tasks',
      desc: 'Remove a task from the board a while after you finish it. Your history stays.',
      keywords: 'tasks auto delete done completed remove clean',
      ...switchRow(setting('autoDeleteDoneTasks'), 'Tidy finished tasks'),
    },
    {
      id: 'autodel-after',
      title: 'Remove it after',
      desc: 'How long a finished task stays on the board.',
      keywords: 'tasks auto delete hours after done',
      ...listRow(
        setting('autoDeleteDoneTasksHours'),
        'Remove after',
        [1, 2, 5, 12, 24].map((hours) => ({
          value: hours,
          label: `${hours} ${hours === 1 ? 'hour' : 'hours'}`,
        })),
        !settings.autoDeleteDoneTasks,
      ),
    },
  ])
}
