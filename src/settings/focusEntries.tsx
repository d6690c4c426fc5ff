import { defaultTrackRef, trackRef } from '@/sound/music.ts'
import { Slider } from '@/ui/controls/Field.tsx'
import { removeWithUndo } from '@/store/takeBack.ts'
import { SettingNumber, SettingSegmented, SettingSelect, SettingSwitch, SettingTime } from './controls.tsx'
import type { EntryBlocks } from './entryBlocks.tsx'
import { FocusSoundPicker } from './FocusSoundPicker.tsx'
import type { SettingEntry, SettingInputs } from './settingEntry.ts'
import { defaultSettings } from './settings.ts'

export const focusEntries = (inputs: SettingInputs, blocks: EntryBlocks): SettingEntry[] => [
  ...timerEntries(inputs, blocks),
  ...musicEntries(inputs, blocks),
  ...restEntries(blocks),
]

function timerEntries(
  { setDuration }: SettingInputs,
  { section, patch, toggle, keyChanged, fieldChanged, resetKeys, resetFields }: EntryBlocks,
): SettingEntry[] {
  const timer = section('timer')
  // The timer page holds its own length, so it must hear of this one.
  const setFocus = (focus: number) => {
    patch('timer', { focus })
    setDuration(focus)
  }
  return [
    {
      id: 'focus-len',
      group: 'focus',
      title: 'Focus session',
      desc: 'The default length of a focus session.',
      keywords: 'timer focus length minutes pomodoro duration',
      control: (
        <SettingNumber
          label="Focus minutes"
          min={5}
          max={180}
          suffix="minutes"
          value={timer.focus}
          onChange={setFocus}
        />
      ),
      changed: fieldChanged('timer', 'focus'),
      reset: () => setFocus(defaultSettings.timer.focus),
    },
    {
      id: 'short-break',
      group: 'focus',
      title: 'Short break',
      desc: 'The default length of a short break.',
      keywords: 'break short rest minutes',
      control: (
        <SettingNumber
          label="Short break minutes"
          min={1}
          max={60}
          suffix="minutes"
          value={timer.shortBreak}
          onChange={(shortBreak) => patch('timer', { shortBreak })}
        />
      ),
      changed: fieldChanged('timer', 'shortBreak'),
      reset: resetFields('timer', 'shortBreak'),
    },
    {
      id: 'long-break',
      group: 'focus',
      title: 'Long break',
      desc: 'The default length of a long break.',
      keywords: 'break long rest minutes',
      control: (
        <SettingNumber
          label="Long break minutes"
          min={1}
          max={90}
          suffix="minutes"
          value={timer.longBreak}
          onChange={(longBreak) => patch('timer', { longBreak })}
        />
      ),
      changed: fieldChanged('timer', 'longBreak'),
      reset: resetFields('timer', 'longBreak'),
    },
    {
      id: 'focus-lines',
      group: 'focus',
      title: 'Show focus lines',
      desc: 'One short, calm line under the timer that fits the moment. It changes gently, never during a hover. Off shows nothing.',
      keywords: 'focus lines words quotes text companion motivation phrases mini timer',
      control: toggle('focusLines', 'Show focus lines'),
      changed: keyChanged('focusLines'),
      reset: resetKeys('focusLines'),
    },
  ]
}

function musicEntries(
  { settings, updateSettings, addTrack, removeTrack, notify }: SettingInputs,
  { toggle, keyChanged, resetKeys }: EntryBlocks,
): SettingEntry[] {
  const { playlist, currentTrack } = settings
  const volume = settings.musicVolume ?? defaultSettings.musicVolume

  const remove = (id: string) => {
    const name = playlist.find((track) => track.id === id)?.name
    void removeWithUndo({
      message: `Removed ${name ? `"${name}"` : 'the track'} from your playlist.`,
      remove: () => removeTrack(id),
      restore: () => updateSettings({ playlist, currentTrack }),
    })
  }

  return [
    {
      id: 'music-on',
      group: 'focus',
      title: 'Music while I focus',
      desc: 'Play your focus sound while a session runs. Soft rain is the default.',
      keywords: 'music focus playlist lofi audio rain sound',
      control: toggle('isMusicEnabled', 'Music while I focus'),
      changed: keyChanged('isMusicEnabled'),
      reset: resetKeys('isMusicEnabled'),
    },
    {
      id: 'music',
      group: 'focus',
      title: 'Focus sound',
      desc: 'Lo-fi beats and calm sounds made in the app; they work offline and never repeat the same way. Add your own MP3s; they stay on this computer.',
      keywords:
        'music mp3 upload playlist tracks rain brown noise drone lofi built-in sound lofi beats chill study hip hop jazz',
      full: true,
      control: (
        <FocusSoundPicker
          playlist={playlist}
          current={currentTrack}
          notify={notify}
          onPick={(track) => updateSettings({ currentTrack: trackRef(track) })}
          onAdd={async (track) => {
            if (await addTrack(track)) updateSettings({ currentTrack: trackRef(track) })
            else notify('There is no room for that file on this PC. It was not added.', 'error')
          }}
          onRemove={remove}
        />
      ),
      changed: currentTrack.id !== defaultTrackRef().id,
    },
    {
      id: 'music-volume',
      group: 'focus',
      title: 'Music volume',
      desc: 'How loud the focus sound is. Separate from app sounds.',
      keywords: 'music volume loud quiet focus sound',
      control: (
        <Slider
          label="Music volume"
          min={0}
          max={1}
          step={0.05}
          value={volume}
          valueText={`${Math.round(volume * 100)} %`}
          disabled={!settings.isMusicEnabled}
          onChange={(musicVolume) => updateSettings({ musicVolume })}
        />
      ),
      changed: volume !== defaultSettings.musicVolume,
    },
  ]
}

function restEntries({
  section,
  patch,
  wellnessPart,
  patchWellness,
  wellnessChanged,
  resetWellness,
}: EntryBlocks): SettingEntry[] {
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
      changed: wellnessChanged('breaks', 'enabled'),
      reset: resetWellness('breaks', 'enabled'),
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
      changed: wellnessChanged('breaks', 'everyMin'),
      reset: resetWellness('breaks', 'everyMin'),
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
      changed: wellnessChanged('windDown', 'enabled'),
      reset: resetWellness('windDown', 'enabled'),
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
      changed: wellnessChanged('windDown', 'bedtime'),
      reset: resetWellness('windDown', 'bedtime'),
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
      changed: wellnessChanged('windDown', 'leadMin'),
      reset: resetWellness('windDown', 'leadMin'),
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
