import type { SettingEntry, SettingKit } from '@/settings/rows/settingEntry.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { ShieldCheck } from '@/ui/icons/icons.tsx'

export function diaryRows({ navigate }: SettingKit): SettingEntry[] {
  return [
    {
      id: 'diary',
      group: 'sections',
      title: 'Diary privacy',
      desc: 'The PIN lock, auto-lock time and encryption are set up in the Diary itself, next to your entries.',
      keywords: 'diary lock pin privacy encryption journal',
      control: (
        <Button size="sm" icon={ShieldCheck} onClick={() => navigate('/diary')}>
          Open the Diary
        </Button>
      ),
      changed: false,
    },
  ]
}
