/** What the page tells about things that make no picture. */
export type Witness = {
  /** How loud each cue sounded since the last look. */
  cues: number[]
  /** The focus music, once it has started. */
  music?: HTMLMediaElement
  /** Lets the repeating timers of this period (minutes) come to their end. */
  passMinutes(period: number): void
  /** Somebody is at the screen for so many minutes. */
  workFor(minutes: number): void
}
declare global {
  interface Window {
    witness: Witness
  }
}

/** Runs before the page's own code. In its world it is always afternoon, so that no row depends on the hour. */
export function installWitness(): void {
  const RealDate = Date
  let shift = new RealDate().setHours(15, 0, 0, 0) - RealDate.now()
  window.Date = class extends RealDate {
    constructor(...parts: [] | [number]) {
      if (parts.length === 0) super(RealDate.now() + shift)
      else super(...parts)
    }
    static override now = () => RealDate.now() + shift
  } as DateConstructor

  const timers = new Map<number, { readonly run: () => void; readonly period: number }>()
  const { setInterval: start, clearInterval: stop } = window
  window.setInterval = ((run: () => void, period = 0) => {
    const id = start(run, period) as unknown as number
    timers.set(id, { run, period })
    return id
  }) as typeof setInterval
  window.clearInterval = (id) => {
    timers.delete(id as number)
    stop(id)
  }
  const endTimersOf = (ms: number) =>
    [...timers.values()].filter(({ period }) => period === ms).forEach(({ run }) => run())
  const witness: Witness = {
    cues: [],
    passMinutes: (period) => endTimersOf(period * 60_000),
    workFor(minutes) {
      const check = 20_000
      for (let passed = 0; passed < minutes * 60_000; passed += check) {
        shift += check
        window.dispatchEvent(new MouseEvent('mousemove'))
        endTimersOf(check)
      }
    },
  }
  window.witness = witness

  // Only the volume of the cues is led there in a hundredth of a second.
  const { setTargetAtTime } = AudioParam.prototype
  AudioParam.prototype.setTargetAtTime = function (target, from, time) {
    if (time === 0.01) witness.cues.push(target)
    return setTargetAtTime.call(this, target, from, time)
  }
  const { play } = HTMLMediaElement.prototype
  HTMLMediaElement.prototype.play = function () {
    witness.music = this
    return play.call(this)
  }
}

/** A silent recording of so many seconds. */
export function recording(seconds: number): string {
  const rate = 3000
  const sound = Buffer.alloc(44 + rate * seconds, 128)
  sound.write('RIFF')
  sound.writeUInt32LE(sound.length - 8, 4)
  sound.write('WAVEfmt ', 8)
  sound.writeUInt32LE(16, 16)
  sound.writeUInt16LE(1, 20)
  sound.writeUInt16LE(1, 22)
  sound.writeUInt32LE(rate, 24)
  sound.writeUInt32LE(rate, 28)
  sound.writeUInt16LE(1, 32)
  sound.writeUInt16LE(8, 34)
  sound.write('data', 36)
  sound.writeUInt32LE(rate * seconds, 40)
  return `data:audio/wav;base64,${sound.toString('base64')}`
}
