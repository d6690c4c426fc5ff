import { minuteMs } from './milliseconds.ts'

/** The window may have stayed in front. */
const returns = ['focus', 'mousemove', 'keydown'] as const

function untilMidnight(): number {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1).getTime() - now.getTime()
}

/**
 * Calls `tick` every `every` ms and just after midnight, until the answer is called. While the PC sleeps its timers
 * stand still: a call that is late by then comes when the user is back at the window, and within `every` at the latest.
 */
export function keepTime(tick: () => void, every = minuteMs): () => void {
  let timer: ReturnType<typeof setTimeout>
  let dueAt = 0
  const schedule = () => {
    // A timer may fire a moment early; the margin keeps that from meeting the old day.
    const wait = Math.min(every, untilMidnight() + 20)
    dueAt = Date.now() + wait
    clearTimeout(timer)
    timer = setTimeout(call, wait)
  }
  const call = () => {
    schedule()
    tick()
  }
  const catchUp = () => {
    if (Date.now() > dueAt) call()
  }
  schedule()
  for (const sign of returns) globalThis.addEventListener?.(sign, catchUp, { capture: true })
  return () => {
    clearTimeout(timer)
    for (const sign of returns) globalThis.removeEventListener?.(sign, catchUp, { capture: true })
  }
}
