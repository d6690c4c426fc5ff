import { useEffect, useEffectEvent } from 'react'
import { useTimer } from '@/timer/timerStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import {
  nextUserTrack,
  pauseMusic,
  playTrack,
  resolveTrack,
  setMusicVolume,
  stopMusic,
  trackRef,
  userTracks,
} from '@/sound/music.ts'

/** Music runs, rests and ends with the timer. */
export function useFocusMusic(): void {
  const { settings, updateSettings } = useSettings()
  const mode = useTimer((timer) => timer.mode)
  const { isMusicEnabled, playlist, musicVolume = 0.5 } = settings
  const track = resolveTrack(settings.currentTrack, playlist)
  // The user's own files are opened a moment after the start.
  const source = 'src' in track ? track.src : ''

  const playNext = useEffectEvent(() => {
    const next = nextUserTrack(playlist, track.id)
    if (next) updateSettings({ currentTrack: trackRef(next) })
  })
  const play = useEffectEvent(() => {
    playTrack(track, {
      volume: musicVolume,
      loop: userTracks(playlist).length <= 1,
      onEnded: () => playNext(),
    })
  })

  useEffect(() => {
    if (isMusicEnabled && mode === 'running') play()
    else if (isMusicEnabled && mode === 'paused') pauseMusic()
    else stopMusic()
  }, [isMusicEnabled, mode, track.id, source])

  useEffect(() => setMusicVolume(musicVolume), [musicVolume])
  useEffect(() => () => stopMusic({ immediate: true }), [])
}
