import { useEffect } from 'react'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import {
  allTracks,
  defaultTrackId,
  prepareMusic,
  resolveTrack,
  trackGroups,
  trackRef,
  type MusicState,
} from '@/sound/music.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { Select } from '@/ui/controls/Select.tsx'
import { Slider } from '@/ui/controls/Slider.tsx'
import { classes } from '@/ui/page/classes.ts'
import { Pill } from '@/ui/controls/Pill.tsx'
import { Music, VolumeX } from '@/ui/icons/icons.tsx'
import cards from './SideCards.module.css'
import styles from './MusicCard.module.css'
import { useMusicState } from './useMusicState.ts'

const stateWords: Readonly<Record<MusicState['state'], string>> = {
  playing: 'Playing',
  paused: 'Paused',
  error: "Can't play this file",
  stopped: 'Starts with your session',
}

export function MusicCard() {
  const { settings, updateSettings } = useSettings()
  const { isMusicEnabled } = settings
  useEffect(() => {
    if (isMusicEnabled) prepareMusic()
  }, [isMusicEnabled])

  return (
    <Card as="section" aria-label="Focus music" className={classes(cards.card, styles.music)}>
      <Button
        variant="quiet"
        size="sm"
        icon={isMusicEnabled ? Music : VolumeX}
        aria-pressed={isMusicEnabled}
        onClick={() => updateSettings({ isMusicEnabled: !isMusicEnabled })}
      >
        {isMusicEnabled ? 'Focus music on' : 'Focus music off'}
      </Button>
      {isMusicEnabled && <Player />}
    </Card>
  )
}

function Player() {
  const { settings, updateSettings } = useSettings()
  const { playlist, currentTrack, musicVolume = 0.5 } = settings
  const { state } = useMusicState()
  const track = resolveTrack(currentTrack, playlist)
  const percent = `${Math.round(musicVolume * 100)}%`

  const choose = (id: string) => {
    const chosen = allTracks(playlist).find((each) => each.id === id)
    if (chosen) updateSettings({ currentTrack: trackRef(chosen) })
  }
  const shelves = trackGroups(playlist).map(({ label, tracks }) => ({
    label,
    options: tracks.map(({ id, name }) => ({
      value: id,
      label: id === defaultTrackId ? `${name} (default)` : name,
    })),
  }))

  return (
    <>
      <p className="hint" data-state={state} aria-live="polite">
        {stateWords[state]}
      </p>
      <Select
        aria-label="Track"
        className={styles.wide}
        value={track.id}
        options={shelves}
        onChange={choose}
      />
      <p className={`row hint ${styles.blurb}`}>
        {'blurb' in track ? track.blurb : 'Your own file, kept on this computer.'}
        {track.id === defaultTrackId && <Pill>Default</Pill>}
      </p>
      <div className={`row hint ${styles.volume}`}>
        <Slider
          label="Music volume"
          min={0}
          max={1}
          step={0.05}
          value={musicVolume}
          valueText={percent}
          onChange={(volume) => updateSettings({ musicVolume: volume })}
        />
        <span aria-hidden>{percent}</span>
      </div>
    </>
  )
}
