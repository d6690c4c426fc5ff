import { cueCategories, defaultSoundCategories, playCue, type CueName } from '@/sound/cues.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Slider } from '@/ui/controls/Slider.tsx'
import { Play } from '@/ui/icons/icons.tsx'
import { SettingSwitch } from './controls.tsx'
import { inGroup, type SettingEntry, type SettingKit } from './settingEntry.ts'
import { switchRow } from './valueRows.tsx'

/** A sample sounds even where its category would be silent just now. */
const playSample = (cue: CueName) => playCue(cue, { sample: true })

export function soundRows({
  settings,
  updateSettings,
  section,
  patch,
  setting,
  ofKeys,
}: SettingKit): SettingEntry[] {
  const isSilent = settings.soundEnabled === false
  const categories = section('soundCategories')
  return inGroup('sound', [
    {
      id: 'sound',
      title: 'Sounds',
      desc: 'Check-in plucks, the timer ta-da and soft chimes. Turn this off for a silent app.',
      keywords: 'sound audio mute volume chime',
      ...switchRow(setting('soundEnabled'), 'Sounds'),
    },
    {
      id: 'volume',
      title: 'Volume',
      desc: 'How loud app sounds are.',
      keywords: 'volume loud quiet sound test',
      control: (
        <>
          <Slider
            label="Volume"
            min={0.05}
            max={1}
            step={0.05}
            value={settings.soundVolume}
            valueText={`${Math.round(settings.soundVolume * 100)} %`}
            disabled={isSilent}
            onChange={(soundVolume) => updateSettings({ soundVolume })}
          />
          <Button size="sm" icon={Play} disabled={isSilent} onClick={() => playSample('habitCheck')}>
            Test
          </Button>
        </>
      ),
      ...ofKeys('soundVolume'),
    },
    ...cueCategories.map(({ key, label, desc, sample }) => ({
      id: `sound-${key}`,
      title: label,
      desc,
      keywords: `sound ${label} ${key} sample play`,
      control: (
        <>
          <Button
            size="sm"
            variant="quiet"
            icon={Play}
            disabled={isSilent}
            onClick={() => playSample(sample)}
          >
            Play a sample
          </Button>
          <SettingSwitch
            label={label}
            checked={categories[key] === true}
            disabled={isSilent}
            onChange={(on) => patch('soundCategories', { [key]: on })}
          />
        </>
      ),
      changed: categories[key] !== defaultSoundCategories[key],
      reset: () => patch('soundCategories', { [key]: defaultSoundCategories[key] }),
    })),
  ])
}
