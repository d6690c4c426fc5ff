/*
 * Turns the bars that composeBar writes into sound. Keys, bass and lead run through a gain that
 * steps back for a kick, the drums go round it, and both paths meet in one tone chain that ends in
 * the kit's bus and reverb. The score is read lazily: one event is held ready, played at the time
 * kit.repeat gives, and the wait for its successor is handed back. So a new bar is composed only
 * once the last event of the bar before is being played.
 */
import { composeBar, type BarEvent } from '../composer/composeBar.ts'
import type { LofiTrack } from '../composer/lofiTracks.ts'
import { dbToGain } from '../synth/levels.ts'
import { between, type SoundKit } from '../synth/soundKit.ts'
import { crickets, rain, vinyl } from '../synth/textures.ts'
import { createDrums } from './drums.ts'
import { createDuck } from './duck.ts'
import { createBass, createFelt, createLead, createRhodes } from './voices.ts'
import { createWow } from './wow.ts'

/** Bends loud passages softly instead of cutting them. */
function saturation({ ctx }: SoundKit, drive: number): WaveShaperNode {
  // Dividing by the drive keeps the slope at 1 around zero, so quiet passages pass almost
  // unchanged and only loud ones are pressed down. With a drive of 1.5, a full-scale input of 1
  // comes out as tanh(1.5) / 1.5, about 0.6. Input beyond full scale stays at the ends of the
  // curve.
  const points = 2048
  const curve = Float32Array.from(
    { length: points },
    (_, index) => Math.tanh(drive * ((index / (points - 1)) * 2 - 1)) / drive,
  )
  return new WaveShaperNode(ctx, { curve, oversample: '2x' })
}

/** The band's dull tone swallows puffs of noise: without this nobody would hear a hi-hat or the crackle. */
const noiseLift = 8

const withLoudNoise = (kit: SoundKit): SoundKit => ({
  ...kit,
  // Only the peak is raised, and on a copy of the kit: a hi-hat of 0.06 goes out at 0.48. Whoever
  // should be lifted must get this kit and not the one passed in.
  burst: (time, burst) => kit.burst(time, { ...burst, peak: burst.peak * noiseLift }),
})

/** The one sound that all instruments of a track share. `input` is before the tone, `clear` behind it. */
function createTone(kit: SoundKit, { tone, trimDb }: LofiTrack) {
  const input = kit.gain(dbToGain(trimDb))
  const lowpass = kit.filter('lowpass', tone.lowpass, 0.5)
  kit.lfo(0.05, tone.lfoDepth, lowpass.frequency)
  const clear = kit.filter('highpass', 35)
  input.connect(lowpass).connect(saturation(kit, tone.drive)).connect(clear)
  clear.connect(kit.bus)
  clear.connect(kit.reverbSend(2.2, tone.reverb))
  return { input, clear }
}

function createKeysBus(kit: SoundKit, track: LofiTrack, out: AudioNode): AudioNode {
  const bus = kit.gain()
  const panner = new StereoPannerNode(kit.ctx)
  kit.lfo(3.5, 0.25, panner.pan)
  if (track.keys === 'felt') bus.connect(kit.filter('lowpass', 1800)).connect(panner)
  else bus.connect(panner)
  panner.connect(out)
  return bus
}

/** A hand does not strike the notes of a chord at once. */
function createStrum(): (step: number) => number {
  // Steps count on through the whole song, so step 0 of the next bar is a new chord and not a
  // further note of this one. With a spread of 0.015 s, four notes come 0, 5, 10 and 15 ms late.
  let last = -1
  let index = 0
  let spread = 0
  return (step) => {
    if (step !== last) {
      last = step
      index = 0
      spread = between(0.01, 0.025)
    } else {
      index += 1
    }
    return (index * spread) / 3
  }
}

type ScoreLine = {
  readonly event: BarEvent
  /** Counted from the beginning of the song. */
  readonly step: number
  /** Seconds since the event before. */
  readonly wait: number
}

/** One event after the other, without an end. */
function* readScore(track: LofiTrack, startBar: number, startCycle: number): Generator<ScoreLine, never> {
  // Offsets count from the bar's start, waits from the event before. At 75 bpm a bar lasts 3.2 s:
  // after an event at 2.4 s, one at 0.004 s of the next bar waits 3.2 - 2.4 + 0.004 = 0.804 s. A
  // bar without events just adds its length to the wait.
  const barSeconds = (60 / track.bpm) * 4
  let sinceLast = 0
  for (let bar = startBar; ; bar += 1) {
    for (const event of composeBar(track, bar, startCycle).events) {
      yield { event, step: bar * 16 + event.step, wait: sinceLast + event.offset }
      sinceLast = -event.offset
    }
    sinceLast += barSeconds
  }
}

/** Lets the band play a track, bar after bar, for as long as the soundscape lasts. */
export function renderLofiBand(
  soundKit: SoundKit,
  track: LofiTrack,
  { startBar = 0, startCycle = 0 }: { readonly startBar?: number; readonly startCycle?: number } = {},
): void {
  const kit = withLoudNoise(soundKit)
  const beat = 60 / track.bpm
  const tone = createTone(kit, track)
  const ducked = kit.gain()
  ducked.connect(tone.input)
  const duck = createDuck(ducked.gain)
  const wow = createWow(kit, track.tone.wowCents)

  const keysBus = createKeysBus(kit, track, ducked)
  const bassBus = kit.filter('lowpass', 380)
  bassBus.connect(ducked)
  const drumBus = kit.filter('lowpass', 4500, 0.5)
  drumBus.connect(saturation(kit, 1.5)).connect(tone.input)
  const drums = createDrums(kit, drumBus, wow, track.drums.snareVoice)
  const playKeys = (track.keys === 'felt' ? createFelt : createRhodes)(kit, wow, keysBus)
  const playBass = createBass(kit, wow, bassBus)
  const playLead = createLead(kit, wow, ducked, track.lead ?? 'kalimba')

  if (track.texture.vinyl > 0) vinyl(kit, track.texture.vinyl * 2, tone.input)
  if (track.texture.rain > 0) rain(kit, track.texture.rain * 0.35, tone.input)
  if (track.texture.crickets > 0) crickets(kit, track.texture.crickets, tone.clear)

  const strum = createStrum()
  const play = ({ event, step }: ScoreLine, start: number) => {
    const { inst, midi = 0, vel } = event
    const note = { midi, vel, start, length: event.dur * beat }
    if (inst === 'keys') {
      // Strum counts the notes it is asked about, so it must be called exactly once for each keys
      // note.
      playKeys({ ...note, start: start + strum(step) })
    } else if (inst === 'bass') {
      playBass(note, event.glide)
    } else if (inst === 'lead') {
      playLead(note)
    } else if (inst === 'kick') {
      drums.kick(start, vel)
      duck(start, vel)
    } else if (inst === 'hat') {
      drums.hat(start, vel)
    } else {
      // Snare strokes and fills both end here, on the same drum.
      drums.snare(start, vel)
    }
  }

  const score = readScore(track, startBar, startCycle)
  let next = score.next().value
  // A first event may lie up to 8 ms before its bar; the 0.1 s in front keep its delay positive.
  kit.repeat(0.1 + next.wait, (time) => {
    play(next, time)
    next = score.next().value
    return next.wait
  })
}
