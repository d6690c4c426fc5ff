import { Button } from '@/ui/controls/Button.tsx'
import { ShieldCheck } from '@/ui/icons/icons.tsx'
import { SettingChips, SettingSelect, SettingSwitch, SettingTime } from './controls.tsx'
import type { EntryBlocks } from './entryBlocks.tsx'
import type { SettingEntry, SettingInputs } from './settingEntry.ts'

export function sectionEntries(
  { settings, updateSettings, navigate }: SettingInputs,
  { section, patch, toggle, keyChanged, fieldChanged, resetKeys, resetFields }: EntryBlocks,
): SettingEntry[] {
  const calendar = section('calendar')
  const widgets = section('dashboardWidgets')
  const momentum = section('momentum')
  const isGameOff = momentum.enabled === false
  const showsExtensions = section('sidebar').showExtensions !== false
  return [
    {
      id: 'autodel',
      group: 'sections',
      title: 'Tidy finished tasks',
      desc: 'Remove a task from the board a while after you finish it. Your history stays.',
      keywords: 'tasks auto delete done completed remove clean',
      control: toggle('autoDeleteDoneTasks', 'Tidy finished tasks'),
      changed: keyChanged('autoDeleteDoneTasks'),
      reset: resetKeys('autoDeleteDoneTasks'),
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
      changed: keyChanged('autoDeleteDoneTasksHours'),
      reset: resetKeys('autoDeleteDoneTasksHours'),
    },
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
      changed: fieldChanged('calendar', 'workStart') || fieldChanged('calendar', 'workEnd'),
      reset: resetFields('calendar', 'workStart', 'workEnd'),
    },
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
      changed: Object.values(widgets).includes(false),
      reset: resetKeys('dashboardWidgets'),
    },
    {
      id: 'momentum',
      group: 'sections',
      title: 'Momentum rewards',
      desc: 'Coins, XP, badges and quests for the work you do. Turn off if you prefer no game layer: your work is never affected.',
      keywords: 'momentum rewards coins xp badges achievements quests game streak freeze',
      control: (
        <SettingSwitch
          label="Momentum rewards"
          checked={!isGameOff}
          onChange={(enabled) => patch('momentum', { enabled })}
        />
      ),
      changed: isGameOff,
      reset: resetFields('momentum', 'enabled'),
    },
    {
      id: 'momentum-toasts',
      group: 'sections',
      title: 'Reward notes',
      desc: 'Small "+5 coins" notes when you finish something.',
      keywords: 'momentum rewards coins toast popup note',
      control: (
        <SettingSwitch
          label="Reward notes"
          checked={momentum.toasts !== false}
          disabled={isGameOff}
          onChange={(toasts) => patch('momentum', { toasts })}
        />
      ),
      changed: momentum.toasts === false,
      reset: resetFields('momentum', 'toasts'),
    },
    {
      id: 'momentum-reveals',
      group: 'sections',
      title: 'Reveal moments',
      desc: 'Open new badges from a crate and see streak and XP fill when you visit Momentum.',
      keywords: 'momentum reveal crate chest badge animation streak xp celebrate',
      control: (
        <SettingSwitch
          label="Reveal moments"
          checked={momentum.reveals !== false}
          disabled={isGameOff}
          onChange={(reveals) => patch('momentum', { reveals })}
        />
      ),
      changed: momentum.reveals === false,
      reset: resetFields('momentum', 'reveals'),
    },
    {
      id: 'ext-sidebar',
      group: 'sections',
      title: 'Extensions in the sidebar',
      desc: 'Show the Extensions page (coming soon) in the sidebar. Hiding it only removes the menu item.',
      keywords: 'extensions sidebar hide show coming soon plugins add-ons',
      control: (
        <SettingSwitch
          label="Extensions in the sidebar"
          checked={showsExtensions}
          onChange={(showExtensions) => patch('sidebar', { showExtensions })}
        />
      ),
      changed: !showsExtensions,
      reset: resetFields('sidebar', 'showExtensions'),
    },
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
