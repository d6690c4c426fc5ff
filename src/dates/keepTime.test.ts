import { afterEach, expect, test, vi } from 'vitest'
import { keepTime } from './keepTime.ts'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.each(['focus', 'mousemove'])(
  'after a night with the lid closed the time is right as soon as the user is back: %s',
  (sign) => {
    vi.useFakeTimers({ now: new Date(2026, 2, 11, 22) })
    const page = new EventTarget()
    vi.stubGlobal('addEventListener', page.addEventListener.bind(page))
    vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page))
    const comeBack = () => page.dispatchEvent(new Event(sign))
    const tick = vi.fn()
    const stop = keepTime(tick)

    comeBack()
    expect(tick).not.toHaveBeenCalled()
    // The clock goes on while the timers stand still.
    vi.setSystemTime(new Date(2026, 2, 12, 8))
    comeBack()
    comeBack()
    expect(tick).toHaveBeenCalledTimes(1)
    vi.advanceTimersByTime(60_000)
    expect(tick).toHaveBeenCalledTimes(2)

    stop()
    vi.setSystemTime(new Date(2026, 2, 13, 8))
    comeBack()
    vi.advanceTimersByTime(60_000)
    expect(tick).toHaveBeenCalledTimes(2)
  },
)
