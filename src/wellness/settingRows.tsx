import { systemName } from '@/platform/index.ts'
import { inGroup, type SettingEntry, type SettingKit } from '@/settings/rows/settingEntry.ts'
import { switchRow, choiceRow, listRow, timeRow } from '@/settings/rows/valueRows.tsx'

export function wellnessRows({ field, wellnessField }: SettingKit): SettingEntry[] {
  const breaks = wellnessField('breaks', 'enabled')
  const windDown = wellnessField('windDown', 'enabled')
  const voice = choiceRow(field('wellness', 'voice'), 'Read-aloud voice', [
    { value: 'natural', label: 'Natural' },
    { value: 'system', label: 'System' },
  ])
  return inGroup('focus', [
    {
      id: 'breaks',
      title: 'Break reminders',
      desc: 'A gentle nudge to rest your eyes or stretch. Never during a focus session.',
      keywords: 'break reminder eyes stretch rest wellness 20-20-20',
      ...switchRow(breaks, 'Break reminders'),
    },
    {
      id: 'breaks-every',
      title: 'Remind me after',
      desc: 'Time you are active in the app before a break reminder.',
      keywords: 'break interval minutes reminder every',
      ...choiceRow(
        wellnessField('breaks', 'everyMin'),
        'Break interval',
        [20, 30, 50, 90].map((minutes) => ({ value: minutes, label: `${minutes} min` })),
        !breaks.value,
      ),
    },
    {
      id: 'wind',
      title: 'Wind-down before bed',
      desc: 'Turns the app warm and quiet and offers an evening routine.',
      keywords: 'wind down bedtime sleep evening night warm',
      ...switchRow(windDown, 'Wind-down'),
    },
    {
      id: 'bedtime',
      title: 'Bedtime',
      desc: 'When you want to be done with screens.',
      keywords: 'bedtime sleep wind down time',
      ...timeRow(wellnessField('windDown', 'bedtime'), 'Bedtime', !windDown.value),
    },
    {
      id: 'wind-lead',
      title: 'Start winding down',
      desc: 'How long before bedtime the quiet mode begins.',
      keywords: 'wind down start lead minutes before bed',
      ...listRow(
        wellnessField('windDown', 'leadMin'),
        'Wind-down lead time',
        [30, 45, 60, 90].map((minutes) => ({
          value: minutes,
          label: `${minutes} minutes before`,
        })),
        !windDown.value,
      ),
    },
    {
      id: 'read-voice',
      title: 'Read-aloud voice',
      desc: `Natural plays recorded narration of the articles. System uses your ${systemName} voice. Both work offline.`,
      keywords: 'read aloud voice narration articles speech tts wellness natural system',
      control: voice.control,
      changed: voice.changed,
    },
  ])
}
