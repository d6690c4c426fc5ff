import { SettingSelect } from '@/settings/rows/controls.tsx'
import type { SettingEntry, SettingKit } from '@/settings/rows/settingEntry.ts'

export function taskRows({ settings, updateSettings, toggle, ofKeys }: SettingKit): SettingEntry[] {
  return [
    {
      id: 'autodel',
      group: 'sections',
      title: 'Tidy finished tasks',
      desc: 'Remove a task from the board a while after you finish it. Your history stays.',
      keywords: 'tasks auto delete done completed remove clean',
      control: toggle('autoDeleteDoneTasks', 'Tidy finished tasks'),
      ...ofKeys('autoDeleteDoneTasks'),
    },
    {
      id: 'autodel-after',
      group: 'sections',
      title: 'Remove it after',
      desc: 'How long a finished task stays on the board.',
      keywords: 'tasks auto delete hours after done',
      control: (
        <SettingSelect
          label="Remove after"
          value={settings.autoDeleteDoneTasksHours}
          options={[1, 2, 5, 12, 24].map((hours) => ({
            value: hours,
            label: `${hours} ${hours === 1 ? 'hour' : 'hours'}`,
          }))}
          disabled={!settings.autoDeleteDoneTasks}
          onChange={(hours) => updateSettings({ autoDeleteDoneTasksHours: Number(hours) })}
        />
      ),
      ...ofKeys('autoDeleteDoneTasksHours'),
    },
  ]
}
