// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react'
import { useEffect } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { useSettings, SettingsProvider, type SettingsValue } from '@/settings/SettingsProvider.tsx'
import { TimerProvider, useTimer } from '@/timer/timerStore.tsx'
import { useFocusMusic } from './useFocusMusic.ts'

/** Plays every file but those that say they are broken. */
class FakeAudio extends EventTarget {
  src = ''
  volume = 0
  loop = false
  ended = false
  async play() {
    plays += 1
    this.ended = false
    await new Promise((resolve) => setTimeout(resolve))
    if (this.src.includes('broken')) throw new Error('No supported source')
  }
  pause() {}
  finish() {
    this.ended = !this.loop
    if (this.ended) this.dispatchEvent(new Event('ended'))
  }
}
let player: FakeAudio
let plays = 0
let settings: SettingsValue
let start: (minutes: number) => void

function Music() {
  const value = useSettings()
  const { startTimer } = useTimer()
  useFocusMusic()
  useEffect(() => {
    settings = value
    start = startTimer
  }, [value, startTimer])
  return null
}

const song = (name: string) => ({ id: name, name, type: 'file' as const, src: `data:audio/mp3,${name}` })
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 20)))

afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
  localStorage.clear()
})

/** A session with these songs of the user's, of which the first is chosen. */
async function focusWith(...names: readonly string[]) {
  player = new FakeAudio()
  vi.stubGlobal('Audio', function () {
    return player
  })
  vi.spyOn(console, 'error').mockReturnValue()
  const playlist = names.map(song)
  localStorage.setItem(
    'app-settings',
    JSON.stringify({ isMusicEnabled: true, playlist, currentTrack: playlist[0] }),
  )
  render(
    <SettingsProvider>
      <TimerProvider>
        <Music />
      </TimerProvider>
    </SettingsProvider>,
  )
  await settle()
  act(() => start(25))
  await settle()
}

test("the user's own songs go on past one that cannot be played, and after all others were removed", async () => {
  await focusWith('sea', 'broken', 'rain')
  expect(player.src).toContain('sea')
  act(() => player.finish())
  await settle()
  expect(player.src).toContain('rain')

  act(() => settings.removeTrack('sea'))
  act(() => settings.removeTrack('broken'))
  await settle()
  act(() => player.finish())
  expect([player.src, player.ended]).toEqual([song('rain').src, false])
})

test('songs that cannot be played do not hand over to each other for ever', async () => {
  plays = 0
  await focusWith('broken', 'broken too')
  await settle()
  expect(plays).toBe(2)
})
