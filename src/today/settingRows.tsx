import { SettingChips } from '@/settings/rows/controls.tsx'
import { inGroup, type SettingEntry, type SettingKit } from '@/settings/rows/settingEntry.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Play } from '@/ui/icons/icons.tsx'
import { previewArrival, previewWelcome, startTour } from './pageEvents.ts'
import { choiceRow } from '@/settings/rows/valueRows.tsx'

export function arrivalRows({ section, patch, field, ofFields }: SettingKit): SettingEntry[] {
  const startup = section('startup')
  return inGroup('general', [
    {
      id: 'arrival',
      title: 'When the app opens',
      desc: 'One calm moment the first time you open Pellmora each day: who you are becoming, what matters today, and the first step. Never during a focus session or quiet hours.',
      keywords:
        'arrival startup welcome popup open morning evening ritual daily briefing who am i focus rules greeting',
      ...choiceRow(field('startup', 'arrival'), 'Arrival', [
        { value: 'daily', label: 'Every day' },
        { value: 'weekdays', label: 'Weekdays only' },
        { value: 'off', label: 'Off' },
      ]),
    },
    {
      id: 'arrival-beats',
      title: 'What Arrival includes',
      desc: 'A slow breath to begin, a line about who you are becoming, and a short close at the end of the day.',
      keywords: 'arrival breath identity line evening close beats',
      control: (
        <SettingChips
          items={[
            { key: 'breath', label: 'Breath' },
            { key: 'identity', label: 'Identity line' },
            { key: 'eveningClose', label: 'Evening close' },
          ]}
          values={startup}
          onToggle={(beat, on) => patch('startup', { [beat]: on })}
        />
      ),
      ...ofFields('startup', 'breath', 'identity', 'eveningClose'),
    },
    {
      id: 'arrival-preview',
      title: 'Preview Arrival',
      desc: 'See it now, exactly as it would appear. Nothing is saved and the day is not used up.',
      keywords: 'arrival preview test try startup welcome',
      control: (
        <Button size="sm" icon={Play} onClick={previewArrival}>
          Preview Arrival
        </Button>
      ),
      changed: false,
    },
    {
      id: 'tour',
      title: 'Take the tour again',
      desc: 'A 2-minute walk through the main parts of the app, on your real screens.',
      keywords: 'tour onboarding welcome help intro guide walkthrough learn how to start',
      control: (
        <>
          <Button size="sm" icon={Play} onClick={startTour}>
            Take the tour
          </Button>
          <Button size="sm" icon={Play} onClick={previewWelcome}>
            Preview welcome
          </Button>
        </>
      ),
      changed: false,
    },
  ])
}

export function dashboardRows({ section, patch, ofKeys }: SettingKit): SettingEntry[] {
  const widgets = section('dashboardWidgets')
  return [
    {
      id: 'widgets',
      group: 'sections',
      title: 'Dashboard widgets',
      desc: 'Choose what your Dashboard shows. You can also reorder cards with Customize on the Dashboard.',
      keywords: 'dashboard widgets home cards hide show',
      control: (
        <SettingChips
          items={[
            { key: 'dayStrip', label: 'Day timeline' },
            { key: 'tasks', label: "Today's three" },
            { key: 'habits', label: 'Habits' },
            { key: 'dailyProgress', label: 'Focus progress' },
            { key: 'goals', label: 'Goal next steps' },
            { key: 'dailyArticle', label: 'Wellness' },
            { key: 'notes', label: 'Quick capture' },
          ]}
          values={widgets}
          onToggle={(widget, on) => patch('dashboardWidgets', { [widget]: on })}
        />
      ),
      ...ofKeys('dashboardWidgets'),
      changed: Object.values(widgets).includes(false),
    },
  ]
}
