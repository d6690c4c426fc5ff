import { SettingTime } from '@/settings/rows/controls.tsx'
import type { SettingEntry, SettingKit } from '@/settings/rows/settingEntry.ts'

export function calendarRows({ section, patch, ofFields }: SettingKit): SettingEntry[] {
  const calendar = section('calendar')
  return [
    {
      id: 'work-hours',
      group: 'sections',
      title: 'Working hours',
      desc: 'Used for the Calendar\'s day-load bars and "Find a time".',
      keywords: 'calendar working hours work start end day load find a time',
      control: (
        <>
          <SettingTime
            label="Work starts"
            value={calendar.workStart}
            onChange={(workStart) => patch('calendar', { workStart })}
          />
          <span>to</span>
          <SettingTime
            label="Work ends"
            value={calendar.workEnd}
            onChange={(workEnd) => patch('calendar', { workEnd })}
          />
        </>
      ),
      ...ofFields('calendar', 'workStart', 'workEnd'),
    },
  ]
}
