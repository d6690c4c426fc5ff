import { lofiTracks } from './composer/lofiTracks.ts'

/** The user's own MP3; `src` is the whole file as a data URL. */
export type UserTrack = {
  readonly id: string
  readonly name: string
  readonly src: string
  readonly type: 'file'
}
export type BuiltinTrack = {
  readonly id: string
  readonly name: string
  readonly blurb: string
  readonly type: 'builtin'
  readonly group: 'lofi' | 'ambient'
}
export type Track = BuiltinTrack | UserTrack
/** The form in which the settings remember a track. */
export type TrackRef = { readonly id: string; readonly name: string; readonly type: 'builtin' | 'file' }
export type TrackGroup = {
  readonly key: 'lofi' | 'ambient' | 'yours'
  readonly label: string
  readonly tracks: readonly Track[]
}

const ambient = (id: string, name: string, blurb: string): BuiltinTrack => ({
  id: `builtin:${id}`,
  name,
  blurb,
  type: 'builtin',
  group: 'ambient',
})

const softRain = ambient('rain', 'Soft rain', 'Steady rain on a window')

export const ambientTracks: readonly BuiltinTrack[] = [
  softRain,
  ambient('brown', 'Brown noise', 'Deep and even; hides chatter'),
  ambient('drone', 'Warm drone', 'A slow, warm hum'),
  ambient('lofi', 'Lo-fi pad', 'Soft chords and a little vinyl'),
]

export const builtinTracks: readonly BuiltinTrack[] = [
  ...lofiTracks.map(({ id, name, blurb, type, group }) => ({ id, name, blurb, type, group })),
  ...ambientTracks,
]
export const defaultTrackId = softRain.id

export const isBuiltinTrackId = (id: unknown): boolean => typeof id === 'string' && id.startsWith('builtin:')

export const trackRef = (track: { readonly id: string; readonly name: string }): TrackRef => ({
  id: track.id,
  name: track.name,
  type: isBuiltinTrackId(track.id) ? 'builtin' : 'file',
})

export const defaultTrackRef = (): TrackRef => trackRef(softRain)

// Playlists come from page storage and from backup files, so nothing about their entries is certain.
const isPlayable = (entry: unknown): entry is UserTrack => {
  const { id, src } = (entry ?? {}) as Partial<UserTrack>
  return typeof id === 'string' && id !== '' && typeof src === 'string' && src !== ''
}

export const userTracks = (playlist: unknown): UserTrack[] =>
  Array.isArray(playlist) ? playlist.filter(isPlayable).filter((track) => !isBuiltinTrackId(track.id)) : []

export const allTracks = (playlist: unknown): Track[] => [...builtinTracks, ...userTracks(playlist)]

/** The track that a stored reference means, or the default one when it is gone. */
export const resolveTrack = (ref: { readonly id?: string } | null | undefined, playlist: unknown): Track =>
  allTracks(playlist).find((track) => track.id === ref?.id) ?? softRain

export function trackGroups(
  playlist: unknown,
  tracks: readonly BuiltinTrack[] = builtinTracks,
): TrackGroup[] {
  const groups: TrackGroup[] = [
    { key: 'lofi', label: 'Lo-fi beats', tracks: tracks.filter((track) => track.group === 'lofi') },
    { key: 'ambient', label: 'Ambient', tracks: tracks.filter((track) => track.group === 'ambient') },
    { key: 'yours', label: 'Yours', tracks: userTracks(playlist) },
  ]
  return groups.filter((group) => group.tracks.length > 0)
}

/** The user's track after this one, wrapping round; nothing when the user has none. */
export function nextUserTrack(
  playlist: unknown,
  currentId: string | null | undefined,
): UserTrack | undefined {
  const tracks = userTracks(playlist)
  return tracks[(tracks.findIndex((track) => track.id === currentId) + 1) % tracks.length]
}

// Recordings that early versions shipped; nothing plays under these addresses any more.
const retiredSource = /\/music\/(?:lofi|piano)\.mp3$/

/** Stored music settings with everything unplayable taken out. */
export function sanitizeMusicSettings(stored: {
  readonly playlist?: unknown
  readonly currentTrack?: { readonly id?: string } | null
}): { playlist: UserTrack[]; currentTrack: TrackRef } {
  const entries = Array.isArray(stored.playlist) ? stored.playlist : []
  const playlist = entries.filter(isPlayable).filter((track) => !retiredSource.test(track.src))
  return { playlist, currentTrack: trackRef(resolveTrack(stored.currentTrack, playlist)) }
}
