import { ensureAudioGraph, setMusicHolds, sharedGraph, sleepIfIdle } from './audioGraph.ts'
import { builtinVoice } from './player/builtinVoice.ts'
import { createFileVoice } from './player/fileVoice.ts'
import { noiseBufferFor, noiseKinds, type NoiseKind } from './synth/noise.ts'
import type { Track } from './tracks.ts'

export * from './tracks.ts'

export type MusicState = {
  readonly state: 'stopped' | 'playing' | 'paused' | 'error'
  readonly trackId: string | null
}
export type PlayOptions = {
  /** 0 to 1. */
  readonly volume?: number
  readonly loop?: boolean
  /** A file that does not loop has come to its end, or cannot be played at all. */
  readonly onEnded?: (hasSounded: boolean) => void
}

/** Seconds. */
export const musicFades = { in: 1.6, pause: 0.6, stop: 1.2, swap: 0.8 } as const
const swapPauseMs = 30
const sleepDelayMs = 700

let state: MusicState['state'] = 'stopped'
/** The track that was asked for last. */
let wanted: Track | null = null
/** The track that was started last. While one track fades over to the next it is still the old one. */
let started: Track | null = null
let volume = 0.5
let loop = true
let onEnded: PlayOptions['onEnded']
/** Counts requests: a delayed step of an older one finds another number here and does nothing. */
let request = 0
const listeners = new Set<(state: MusicState) => void>()

const level = () => Math.max(0.0001, volume * 0.8)
const toVolume = (value: number) => Math.min(1, Math.max(0, Number(value) || 0))
const sourceOf = (track: Track): string => ('src' in track ? track.src : '')
const isFile = (track: Track | null): boolean => track !== null && sourceOf(track) !== ''
/** A file that has moved to another address must be opened again. */
const isWanted = (track: Track | null): boolean =>
  track !== null && wanted !== null && track.id === wanted.id && sourceOf(track) === sourceOf(wanted)
const isCurrentFile = () => isFile(started) && isWanted(started)

const files = createFileVoice({
  onEnded() {
    if (isCurrentFile() && state === 'playing') onEnded?.(true)
  },
  onError() {
    if (isCurrentFile() && (state === 'playing' || state === 'paused')) refuseFile()
  },
})

function refuseFile(): void {
  if (state === 'error') return
  setState('error')
  onEnded?.(false)
}

export const getMusicState = (): MusicState => ({ state, trackId: wanted?.id ?? null })

function tell(listener: (state: MusicState) => void): void {
  try {
    listener(getMusicState())
  } catch (error) {
    console.error('A listener of the music state failed:', error)
  }
}

function setState(next: MusicState['state']): void {
  if (next === state) return
  state = next
  setMusicHolds(state === 'playing' || state === 'paused')
  listeners.forEach(tell)
}

/** The listener is called at once and after every change of `state`. */
export function subscribeMusicState(listener: (state: MusicState) => void): () => void {
  listeners.add(listener)
  tell(listener)
  return () => void listeners.delete(listener)
}

/** False when the track cannot be started at all; a file that is refused later turns the state to "error". */
function begin(track: Track, resume: boolean): boolean {
  wanted = track
  started = track
  if (!('src' in track) || !track.src) {
    const sounds = builtinVoice.start(track.id, level(), musicFades.in)
    setState(sounds ? 'playing' : 'error')
    return sounds
  }
  const own = request
  files.play(track.src, { loop, resume }).then(
    () => own === request && files.fadeTo(level(), musicFades.in),
    () => own === request && refuseFile(),
  )
  setState('playing')
  return true
}

function swapTo(track: Track): boolean {
  const fade = state === 'paused' || (isFile(started) && files.hasEnded) ? 0 : musicFades.swap
  if (isFile(started)) files.fadeTo(0, fade, () => files.pause())
  else builtinVoice.stop(fade)
  if (fade === 0) return begin(track, false)
  wanted = track
  const own = request
  setTimeout(() => own === request && begin(track, false), fade * 1000 + swapPauseMs)
  return true
}

/** Starts, resumes or fades over to a track. False when it cannot; never throws. */
export function playTrack(track: Track | null | undefined, options: PlayOptions = {}): boolean {
  if (!track?.id) return false
  try {
    volume = toVolume(options.volume ?? 0.5)
    loop = options.loop ?? true
    onEnded = options.onEnded
    files.setLoop(loop)
    const isUnderWay = state === 'playing' || state === 'paused'
    if (state === 'playing' && isWanted(track)) {
      applyVolume()
      return true
    }
    request += 1
    if (isUnderWay && !isWanted(track)) return swapTo(track)
    if (!isUnderWay) builtinVoice.stop(0)
    return begin(track, isUnderWay)
  } catch (error) {
    console.error('The music could not start:', error)
    setState('error')
    return false
  }
}

/** Not in the middle of a swap: the old track is fading out there, and the new one starts at the new volume. */
function applyVolume(): void {
  if (state !== 'playing' || !isWanted(started)) return
  if (isFile(started)) files.fadeTo(level(), 0)
  else builtinVoice.setLevel(level())
}

/** 0 to 1. */
export function setMusicVolume(value: number): void {
  volume = toVolume(value)
  applyVolume()
}

/** Makes ready what the first track of a page needs, bit by bit, so that a session's start does not wait for it. */
export function prepareMusic(): void {
  const steps = [ensureAudioGraph, ...noiseKinds.map((kind) => () => prepareNoise(kind))]
  const next = () => {
    steps.shift()?.()
    if (steps.length > 0) requestIdleCallback(next)
    // A new graph runs a moment after it was made.
    else setTimeout(sleepIfIdle, sleepDelayMs)
  }
  requestIdleCallback(next)
}

function prepareNoise(kind: NoiseKind): void {
  const context = sharedGraph()?.context
  if (context) noiseBufferFor(context, kind)
}

export function pauseMusic(): void {
  if (state !== 'playing') return
  request += 1
  const own = request
  setState('paused')
  if (isFile(started)) {
    files.fadeTo(0, musicFades.pause, () => own === request && files.pause())
    return
  }
  builtinVoice.fadeOut(musicFades.pause)
  // Its sounds are made as they are needed; a paused one would go on making them.
  setTimeout(() => own === request && builtinVoice.stop(0), musicFades.pause * 1000 + 50)
}

export function stopMusic({ immediate = false }: { readonly immediate?: boolean } = {}): void {
  request += 1
  const fade = immediate ? 0 : musicFades.stop
  builtinVoice.stop(fade)
  if (isFile(started) && fade > 0 && state === 'playing') {
    files.fadeTo(0, fade, () => files.pause({ rewind: true }))
  } else if (isFile(started)) {
    files.pause({ rewind: true })
  }
  wanted = null
  started = null
  setState('stopped')
  setTimeout(sleepIfIdle, fade * 1000 + sleepDelayMs)
}
