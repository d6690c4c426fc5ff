const minute = 60_000

function untilMidnight(): number {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1).getTime() - now.getTime()
}

/**
 * Calls `tick` every `every` ms and just after midnight, until the answer is called. After a sleep of the PC the next
 * call comes within `every`, which one long wait for midnight would not give.
 */
export function keepTime(tick: () => void, every = minute): () => void {
  let timer: ReturnType<typeof setTimeout>
  const schedule = () => {
    // A timer may fire a moment early; the margin keeps that from meeting the old day.
    timer = setTimeout(
      () => {
        schedule()
        tick()
      },
      Math.min(every, untilMidnight() + 20),
    )
  }
  schedule()
  return () => clearTimeout(timer)
}
