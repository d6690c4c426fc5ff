/** Two kicks closer than this are one to the ear, and to the duck. */
const oneKick = 0.03
const fall = 0.01
const hold = 0.02
const recovery = 0.09

/** Makes room for a kick: what goes through the gain steps back for a moment. Kicks come in order of time. */
export function createDuck(gain: AudioParam): (time: number, vel: number) => void {
  let last = -Infinity
  let floor = 1
  return (time, vel) => {
    if (time < last + oneKick) return
    // Starting from 1 while an earlier kick still sounds would be a click.
    const present = 1 - (1 - floor) * Math.exp(-(time - last - hold) / recovery)
    floor = Math.min(present, 1 - 0.28 * Math.min(1, vel / 0.85))
    last = time
    gain.setValueAtTime(present, time)
    gain.linearRampToValueAtTime(floor, time + fall)
    gain.setTargetAtTime(1, time + hold, recovery)
  }
}
