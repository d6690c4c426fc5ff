import type { Track } from './tracks.ts'

export * from './tracks.ts'

export type MusicState = {
  readonly state: 'stopped' | 'playing' | 'paused' | 'error'
  readonly trackId: string | null
}
export type PlayOptions = { readonly volume?: number; readonly loop?: boolean; readonly onEnded?: () => void }

/** Starts, resumes or fades over to a track. False when it cannot; never throws. */
export function playTrack(_track: Track | null | undefined, _options: PlayOptions = {}): boolean {
  return false
}
export function pauseMusic(): void {}
export function stopMusic(_options: { readonly immediate?: boolean } = {}): void {}
/** 0 to 1. */
export function setMusicVolume(_volume: number): void {}
export const getMusicState = (): MusicState => ({ state: 'stopped', trackId: null })
/** The listener is called at once and after every change of state. */
export function subscribeMusicState(_listener: (state: MusicState) => void): () => void {
  return () => undefined
}
