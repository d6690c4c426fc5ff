import { useEffect, useEffectEvent, useRef } from 'react'
import { isKeptTrack } from '@/platform/trackFiles.ts'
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
  // The user's own files are opened a moment after the start, and cannot be played before.
  const source = 'src' in track ? track.src : ''

  const songs = userTracks(playlist).length
  const isOnlySong = songs <= 1
  /** Songs in a row that could not be played. */
  const refused = useRef(0)

  const playNext = useEffectEvent((hasSounded: boolean) => {
    if (isKeptTrack({ src: source })) return
    refused.current = hasSounded ? 0 : refused.current + 1
    const next = nextUserTrack(playlist, track.id)
    if (next && refused.current < songs) updateSettings({ currentTrack: trackRef(next) })
  })
  const play = useEffectEvent(() => {
    playTrack(track, {
      volume: musicVolume,
      loop: isOnlySong,
      onEnded: (hasSounded) => playNext(hasSounded),
    })
  })

  useEffect(() => {
    if (isMusicEnabled && mode === 'running') play()
    else if (isMusicEnabled && mode === 'paused') pauseMusic()
    else stopMusic()
  }, [isMusicEnabled, mode, track.id, source, isOnlySong])

  useEffect(() => setMusicVolume(musicVolume), [musicVolume])
  useEffect(() => () => stopMusic({ immediate: true }), [])
}
