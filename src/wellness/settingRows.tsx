import { SettingSegmented, SettingSelect, SettingSwitch, SettingTime } from '@/settings/rows/controls.tsx'
import type { SettingEntry, SettingKit } from '@/settings/rows/settingEntry.ts'
import { defaultSettings } from '@/settings/settings.ts'

export function wellnessRows({
  section,
  patch,
  wellnessPart,
  patchWellness,
  ofWellness,
}: SettingKit): SettingEntry[] {
  const breaks = wellnessPart('breaks')
  const windDown = wellnessPart('windDown')
  const { voice } = section('wellness')
  return [
    {
      id: 'breaks',
      group: 'focus',
      title: 'Break reminders',
      desc: 'A gentle nudge to rest your eyes or stretch. Never during a focus session.',
      keywords: 'break reminder eyes stretch rest wellness 20-20-20',
      control: (
        <SettingSwitch
          label="Break reminders"
          checked={breaks.enabled}
          onChange={(enabled) => patchWellness('breaks', { enabled })}
        />
      ),
      ...ofWellness('breaks', 'enabled'),
    },
    {
      id: 'breaks-every',
      group: 'focus',
      title: 'Remind me after',
      desc: 'Time you are active in the app before a break reminder.',
      keywords: 'break interval minutes reminder every',
      control: (
        <SettingSegmented
          label="Break interval"
          value={breaks.everyMin}
          options={[20, 30, 50, 90].map((minutes) => ({ value: minutes, label: `${minutes} min` }))}
          disabled={!breaks.enabled}
          onChange={(everyMin) => patchWellness('breaks', { everyMin })}
        />
      ),
      ...ofWellness('breaks', 'everyMin'),
    },
    {
      id: 'wind',
      group: 'focus',
      title: 'Wind-down before bed',
      desc: 'Turns the app warm and quiet and offers an evening routine.',
      keywords: 'wind down bedtime sleep evening night warm',
      control: (
        <SettingSwitch
          label="Wind-down"
          checked={windDown.enabled}
          onChange={(enabled) => patchWellness('windDown', { enabled })}
        />
      ),
      ...ofWellness('windDown', 'enabled'),
    },
    {
      id: 'bedtime',
      group: 'focus',
      title: 'Bedtime',
      desc: 'When you want to be done with screens.',
      keywords: 'bedtime sleep wind down time',
      control: (
        <SettingTime
          label="Bedtime"
          value={windDown.bedtime}
          disabled={!windDown.enabled}
          onChange={(bedtime) => patchWellness('windDown', { bedtime })}
        />
      ),
      ...ofWellness('windDown', 'bedtime'),
    },
    {
      id: 'wind-lead',
      group: 'focus',
      title: 'Start winding down',
      desc: 'How long before bedtime the quiet mode begins.',
      keywords: 'wind down start lead minutes before bed',
      control: (
        <SettingSelect
          label="Wind-down lead time"
          value={windDown.leadMin}
          options={[30, 45, 60, 90].map((minutes) => ({
            value: minutes,
            label: `${minutes} minutes before`,
          }))}
          disabled={!windDown.enabled}
          onChange={(minutes) => patchWellness('windDown', { leadMin: Number(minutes) })}
        />
      ),
      ...ofWellness('windDown', 'leadMin'),
    },
    {
      id: 'read-voice',
      group: 'focus',
      title: 'Read-aloud voice',
      desc: 'Natural plays recorded narration of the articles. System uses your Windows voice. Both work offline.',
      keywords: 'read aloud voice narration articles speech tts wellness natural system',
      control: (
        <SettingSegmented
          label="Read-aloud voice"
          value={voice}
          options={[
            { value: 'natural', label: 'Natural' },
            { value: 'system', label: 'System' },
          ]}
          onChange={(next) => patch('wellness', { voice: next })}
        />
      ),
      changed: voice !== defaultSettings.wellness.voice,
    },
  ]
}
