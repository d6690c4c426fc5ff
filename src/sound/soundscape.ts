/** A built-in track while it sounds. */
export type Soundscape = {
  /** Ends it at a time on the graph's clock, or now. */
  stop(at?: number): void
}

/**
 * Starts a built-in track into the music output. The band and the ambient sounds are not composed yet: until then the
 * answer is null, and the player says that it cannot play the track.
 */
export function createSoundscape(
  _context: AudioContext,
  _trackId: string,
  _destination: AudioNode,
): Soundscape | null {
  return null
}
