/*
 * Drives the scheduler by hand, with a plain object as the audio clock and fake timers for its
 * interval.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createSoundKit } from './soundKit.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('stays two seconds ahead, and after a long halt goes on without catching up', () => {
  const clock = { currentTime: 0 }
  const kit = createSoundKit(clock as BaseAudioContext, {} as AudioNode)
  const played: number[] = []
  kit.repeat(0.5, (time) => {
    played.push(time)
    return 1
  })
  kit.start()
  expect(played).toEqual([0.5, 1.5])

  clock.currentTime = 1
  vi.advanceTimersByTime(250)
  expect(played).toEqual([0.5, 1.5, 2.5])

  // The next time was 3.5; it is lifted to 600.005, so only 600.005 and 601.005 fall within the
  // two seconds ahead.
  clock.currentTime = 600
  vi.advanceTimersByTime(250)
  expect(played.slice(3).map(Math.floor)).toEqual([600, 601])
  expect(played[3]).toBeGreaterThan(600)

  kit.stop(600)
  clock.currentTime = 700
  vi.advanceTimersByTime(1000)
  expect(played).toHaveLength(5)
})
