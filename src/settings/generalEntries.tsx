/*
 * Builds the general settings as a list of plain objects, each pairing its wording with a
 * ready-made control and a flag telling whether the value has left its default. One builder works
 * straight from the values and setters in SettingInputs; the other reads stored sections through
 * EntryBlocks and writes back through patch. No state is kept here: a control reports a change to
 * its callback, and the new value shows once the builders are called again with fresh inputs. The
 * preview and tour entries hold no value and only start an action.
 */
import { previewArrival, previewWelcome, startTour } from '@/today/pageEvents.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Play } from '@/ui/icons/icons.tsx'
import { AccentPicker } from './AccentPicker.tsx'
import { defaultAccentId } from './accents.ts'
import { SettingChips, SettingSegmented, SettingSwitch } from './controls.tsx'
import type { EntryBlocks } from './entryBlocks.tsx'
import type { SettingEntry, SettingInputs } from './settingEntry.ts'

/**
 * Theme and accent come with their own setters, so these two entries bypass patch and fieldChanged
 * and spell out their defaults themselves. With theme 'light', changed is true and reset calls
 * setTheme('dark'); the next call, made with 'dark', yields changed false. The accent control gets
 * setAccent directly as onPick, so the setter must accept a preset id alone as well as the custom
 * id together with a colour.
 */
export const lookEntries = ({
  theme,
  setTheme,
  accent,
  setAccent,
  customAccent,
}: SettingInputs): SettingEntry[] => [
  {
    id: 'theme',
    group: 'general',
    title: 'Appearance',
    desc: 'Dark, light, or match Windows automatically.',
    keywords: 'theme dark light mode night system windows',
    control: (
      <SettingSegmented
        label="Appearance"
        value={theme}
        options={[
          { value: 'dark', label: 'Dark' },
          { value: 'light', label: 'Light' },
          { value: 'system', label: 'Match Windows' },
        ]}
        onChange={setTheme}
      />
    ),
    changed: theme !== 'dark',
    // 'dark' is written both here and in the changed test above. The two must stay equal, or a
    // reset would leave the entry still marked as changed.
    reset: () => setTheme('dark'),
  },
  {
    id: 'accent',
    group: 'general',
    title: 'Accent theme',
    desc: 'The color buttons, links and highlights take across the app. Every option stays readable.',
    keywords: 'accent color colour theme palette anime movie series custom',
    full: true,
    control: <AccentPicker accent={accent} customAccent={customAccent} onPick={setAccent} />,
    changed: accent !== defaultAccentId,
    // Passes the id without a colour, the same form the picker uses for a preset. Sharing
    // defaultAccentId with the changed test means a new default needs no edit here.
    reset: () => setAccent(defaultAccentId),
  },
]

/**
 * Launch state arrives with its own callback, while the other stored values are reached by section
 * name. A control sends patch just the one field it edits, for example patch('general', {
 * timeFormat: '24' }), so patch has to leave the section's other fields alone. The field names
 * given to fieldChanged and resetFields must match the one being patched, or the changed mark and
 * the reset would follow a different setting.
 */
export function generalEntries(
  { launch, onLaunch }: SettingInputs,
  { section, patch, fieldChanged, resetFields }: EntryBlocks,
): SettingEntry[] {
  // Sections are read once, while the list is being built, so the controls show the values of that
  // moment. The option values must have the stored type as well as the stored meaning: the clock
  // uses the strings '12' and '24', the week start the numbers 1 and 0.
  const general = section('general')
  // Handed whole to the Arrival chips as their values, so the chip keys have to be field names of
  // this section. Turning off the identity chip calls patch('startup', { identity: false }). That
  // entry counts as changed as soon as one of its three fields differs, and its reset names the
  // same three; a new chip must be added in all three places.
  const startup = section('startup')
  // showCounts is compared with true for both the switch and the changed flag, so a missing value
  // reads as off and unchanged. The mode goes through fieldChanged instead, because its default is
  // not written here.
  const sidebar = section('sidebar')
  // Preview and tour entries set changed to the constant false since they have nothing to compare,
  // and they carry no reset. The sign-in entry depends on launch.supported: when that is false,
  // its description switches to the explanation and its switch is disabled, though it still shows
  // launch.enabled.
  return [
    {
      id: 'timefmt',
      group: 'general',
      title: 'Clock',
      desc: 'How times look in the Calendar.',
      keywords: 'time format 12 24 hour clock am pm',
      control: (
        <SettingSegmented
          label="Clock"
          value={general.timeFormat}
          options={[
            { value: '12', label: '12-hour' },
            { value: '24', label: '24-hour' },
          ]}
          onChange={(timeFormat) => patch('general', { timeFormat })}
        />
      ),
      changed: fieldChanged('general', 'timeFormat'),
      reset: resetFields('general', 'timeFormat'),
    },
    {
      id: 'weekstart',
      group: 'general',
      title: 'Week starts on',
      desc: 'The first day of the week in the Calendar.',
      keywords: 'week start monday sunday first day calendar',
      control: (
        <SettingSegmented
          label="Week starts on"
          value={general.weekStartsOn}
          options={[
            { value: 1, label: 'Monday' },
            { value: 0, label: 'Sunday' },
          ]}
          onChange={(weekStartsOn) => patch('general', { weekStartsOn })}
        />
      ),
      changed: fieldChanged('general', 'weekStartsOn'),
      reset: resetFields('general', 'weekStartsOn'),
    },
    {
      id: 'sidebar-mode',
      group: 'general',
      title: 'Sidebar style',
      desc: 'A slim rail that widens when you rest the pointer on it, a full sidebar that stays open, or one that hides until you touch the left edge. Ctrl+B pins it open.',
      keywords: 'sidebar menu navigation rail expanded auto hide pin side bar',
      control: (
        <SettingSegmented
          label="Sidebar style"
          value={sidebar.mode}
          options={[
            { value: 'rail', label: 'Rail' },
            { value: 'expanded', label: 'Always expanded' },
            { value: 'auto', label: 'Auto-hide' },
          ]}
          onChange={(mode) => patch('sidebar', { mode })}
        />
      ),
      changed: fieldChanged('sidebar', 'mode'),
      reset: resetFields('sidebar', 'mode'),
    },
    {
      id: 'sidebar-counts',
      group: 'general',
      title: 'Show counts in the sidebar',
      desc: 'Show a number instead of a soft dot when something needs you now. Off keeps the sidebar calm.',
      keywords: 'sidebar counts numbers badges dots notifications',
      control: (
        <SettingSwitch
          label="Show counts in the sidebar"
          checked={sidebar.showCounts === true}
          onChange={(showCounts) => patch('sidebar', { showCounts })}
        />
      ),
      changed: sidebar.showCounts === true,
      reset: resetFields('sidebar', 'showCounts'),
    },
    {
      id: 'spellcheck',
      group: 'general',
      title: 'Underline spelling mistakes',
      desc: 'Red underlines from Windows spell check in Notes and Diary.',
      keywords: 'spellcheck spell check spelling red underline squiggle typo notes diary writing',
      control: (
        <SettingSwitch
          label="Underline spelling mistakes"
          checked={section('writing').spellcheck === true}
          onChange={(spellcheck) => patch('writing', { spellcheck })}
        />
      ),
      changed: section('writing').spellcheck === true,
    },
    {
      id: 'login',
      group: 'general',
      title: 'Open Pellmora when I sign in to Windows',
      desc: launch.supported
        ? 'Starts the app in the background when your computer starts.'
        : 'Available in the installed app (not in development).',
      keywords: 'startup start login windows boot autostart',
      control: (
        <SettingSwitch
          label="Open at sign-in"
          checked={launch.enabled}
          disabled={!launch.supported}
          onChange={onLaunch}
        />
      ),
      changed: launch.enabled,
      // Off is the default here, which is why launch.enabled doubles as the changed flag. The
      // reset takes the same path as switching the control off by hand.
      reset: () => onLaunch(false),
    },
    {
      id: 'arrival',
      group: 'general',
      title: 'When the app opens',
      desc: 'One calm moment the first time you open Pellmora each day: who you are becoming, what matters today, and the first step. Never during a focus session or quiet hours.',
      keywords:
        'arrival startup welcome popup open morning evening ritual daily briefing who am i focus rules greeting',
      control: (
        <SettingSegmented
          label="Arrival"
          value={startup.arrival}
          options={[
            { value: 'daily', label: 'Every day' },
            { value: 'weekdays', label: 'Weekdays only' },
            { value: 'off', label: 'Off' },
          ]}
          onChange={(arrival) => patch('startup', { arrival })}
        />
      ),
      changed: fieldChanged('startup', 'arrival'),
      reset: resetFields('startup', 'arrival'),
    },
    {
      id: 'arrival-beats',
      group: 'general',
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
      changed: (['breath', 'identity', 'eveningClose'] as const).some((beat) =>
        fieldChanged('startup', beat),
      ),
      reset: resetFields('startup', 'breath', 'identity', 'eveningClose'),
    },
    {
      id: 'arrival-preview',
      group: 'general',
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
      group: 'general',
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
  ]
}
