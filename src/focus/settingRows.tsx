import { defaultTrackRef, trackRef } from '@/sound/tracks.ts'
import { Slider } from '@/ui/controls/Slider.tsx'
import { changeWithUndo } from '@/store/takeBack.ts'
import type { Place } from '@/settings/rows/entryBlocks.tsx'
import { FocusSoundPicker } from './sound/FocusSoundPicker.tsx'
import { inGroup, type SettingEntry, type SettingKit } from '@/settings/rows/settingEntry.ts'
import { defaultSettings } from '@/settings/settings.ts'
import { switchRow, minutesRow } from '@/settings/rows/valueRows.tsx'
import type { SessionType } from '@/timer/timerTypes.ts'

/** `setDuration`: the minutes of the focus timer, if it is set to that type. */
type FocusKit = SettingKit & { readonly setDuration: (minutes: number, type: SessionType) => void }

export const focusRows = (kit: FocusKit): SettingEntry[] => [...timerRows(kit), ...musicRows(kit)]

function timerRows({ setDuration, setting, field }: FocusKit): SettingEntry[] {
  // The timer page holds a length of its own, so it must hear of this one.
  const lengthOf = (type: SessionType): Place<number> => {
    const place = field('timer', type)
    const write = (minutes: number) => {
      place.write(minutes)
      setDuration(minutes, type)
    }
    return { ...place, write, reset: () => write(defaultSettings.timer[type]) }
  }
  return [
    {
      id: 'focus-len',
      group: 'focus',
      title: 'Focus session',
      desc: 'The default length of a focus session.',
      keywords: 'timer focus length minutes pomodoro duration',
      ...minutesRow(lengthOf('focus'), 'Focus minutes', 5, 180),
    },
    {
      id: 'short-break',
      group: 'focus',
      title: 'Short break',
      desc: 'The default length of a short break.',
      keywords: 'break short rest minutes',
      ...minutesRow(lengthOf('shortBreak'), 'Short break minutes', 1, 60),
    },
    {
      id: 'long-break',
      group: 'focus',
      title: 'Long break',
      desc: 'The default length of a long break.',
      keywords: 'break long rest minutes',
      ...minutesRow(lengthOf('longBreak'), 'Long break minutes', 1, 90),
    },
    {
      id: 'focus-lines',
      group: 'focus',
      title: 'Show focus lines',
      desc: 'One short, calm line under the timer that fits the moment. It changes gently, never during a hover. Off shows nothing.',
      keywords: 'focus lines words quotes text companion motivation phrases mini timer',
      ...switchRow(setting('focusLines'), 'Show focus lines'),
    },
  ]
}

function musicRows({
  settings,
  updateSettings,
  addTrack,
  removeTrack,
  notify,
  setting,
}: FocusKit): SettingEntry[] {
  const { playlist, currentTrack } = settings
  const volume = settings.musicVolume ?? defaultSettings.musicVolume

  const remove = (id: string) => {
    const place = playlist.findIndex((track) => track.id === id)
    const removed = playlist[place]
    if (!removed) return
    void changeWithUndo({
      message: `Removed ${removed.name ? `"${removed.name}"` : 'the track'} from your playlist.`,
      change: () => removeTrack(id),
      // Another one may have been added meanwhile.
      restore: () =>
        updateSettings((now) => ({ playlist: now.playlist.toSpliced(place, 0, removed), currentTrack })),
    })
  }

  return inGroup('focus', [
    {
      id: 'music-on',
      title: 'Music while I focus',
      desc: 'Play your focus sound while a session runs. Soft rain is the default.',
      keywords: 'music focus playlist lofi audio rain sound',
      ...switchRow(setting('isMusicEnabled'), 'Music while I focus'),
    },
    {
      id: 'music',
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
  ])
}
