import { hasBridge, notifyUser, systemName } from '@/platform/index.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Bell } from '@/ui/icons/icons.tsx'
import { SettingChips, SettingSwitch, SettingTime } from './controls.tsx'
import { inGroup, type SettingEntry, type SettingKit } from './settingEntry.ts'
import { defaultSettings } from '../settings.ts'
import { listRow, switchRow } from './valueRows.tsx'

const usualQuiet = defaultSettings.notifications.quiet
const topics = [
  { key: 'notifyAboutHabits', label: 'Habits' },
  { key: 'notifyAboutFocusTasks', label: 'Focus tasks' },
  { key: 'notifyAboutGoals', label: 'Goals' },
] as const

export function notificationRows({
  settings,
  updateSettings,
  notify,
  patch,
  setting,
  ofKeys,
}: SettingKit): SettingEntry[] {
  const isOff = settings.notificationsEnabled === false
  const quiet = { ...usualQuiet, ...settings.notifications?.quiet }
  const setQuiet = (change: Partial<typeof quiet>) =>
    patch('notifications', { quiet: { ...quiet, ...change } })

  return inGroup('notifications', [
    {
      id: 'notif',
      title: 'Notifications',
      desc: 'Allow Pellmora to show reminders and nudges.',
      keywords: 'notifications alerts enable disable master all',
      ...switchRow(setting('notificationsEnabled'), 'Notifications'),
    },
    {
      id: 'task-lead',
      title: 'Remind me about tasks',
      desc: 'How long before a task is due you get a reminder.',
      keywords: 'task due reminder before lead time',
      ...listRow(
        setting('taskNotificationMinutes'),
        'Task reminder lead time',
        [
          { value: 10, label: '10 minutes before' },
          { value: 30, label: '30 minutes before' },
          { value: 60, label: '1 hour before' },
          { value: 120, label: '2 hours before' },
        ],
        isOff,
      ),
    },
    {
      id: 'motivate',
      title: 'Gentle nudges',
      desc: 'Short, kind messages about your habits, focus tasks and goals.',
      keywords: 'motivational nudges reminders encouragement',
      ...switchRow(setting('motivationalNotificationsEnabled'), 'Gentle nudges', isOff),
    },
    {
      id: 'motivate-every',
      title: 'How often',
      desc: 'The time between nudges.',
      keywords: 'nudge frequency interval often minutes hours',
      ...listRow(
        setting('motivationalNotificationInterval'),
        'Nudge frequency',
        [
          { value: 10, label: 'Every 10 minutes' },
          { value: 25, label: 'Every 25 minutes' },
          { value: 60, label: 'Every hour' },
          { value: 150, label: 'Every 2.5 hours' },
          { value: 180, label: 'Every 3 hours' },
        ],
        isOff || !settings.motivationalNotificationsEnabled,
      ),
    },
    {
      id: 'motivate-topics',
      title: 'What they are about',
      desc: 'Choose the topics you want nudges for.',
      keywords: 'nudge topics habits focus tasks goals',
      control: (
        <SettingChips
          items={topics}
          values={settings}
          onToggle={(topic, on) => updateSettings({ [topic]: on })}
        />
      ),
      ...ofKeys(...topics.map(({ key }) => key)),
    },
    {
      id: 'quiet',
      title: 'Quiet hours',
      desc: `${systemName === 'Windows' ? 'Windows' : 'Desktop'} notifications stay silent between these times.`,
      keywords: 'quiet hours do not disturb silent night sleep mute',
      control: (
        <>
          <SettingSwitch
            label="Quiet hours"
            checked={quiet.enabled}
            onChange={(enabled) => setQuiet({ enabled })}
          />
          <SettingTime
            label="Quiet from"
            value={quiet.from}
            disabled={!quiet.enabled}
            onChange={(from) => setQuiet({ from })}
          />
          <span>to</span>
          <SettingTime
            label="Quiet until"
            value={quiet.to}
            disabled={!quiet.enabled}
            onChange={(to) => setQuiet({ to })}
          />
        </>
      ),
      changed: JSON.stringify(quiet) !== JSON.stringify(usualQuiet),
      reset: () => patch('notifications', { quiet: usualQuiet }),
    },
    {
      id: 'notif-test',
      title: 'Send a test',
      desc: 'See exactly how a notification looks and sounds.',
      keywords: 'test notification try preview',
      control: (
        <Button
          size="sm"
          icon={Bell}
          onClick={() => {
            notifyUser({ title: 'Pellmora', body: 'This is how reminders will look.', force: true })
            notify(hasBridge() ? 'Test notification sent.' : 'Notifications show in the desktop app.', 'info')
          }}
        >
          Send test notification
        </Button>
      ),
    },
  ])
}
