import { keptSongSource } from '@bridge/ownSongs.ts'
import { getStorageInfo } from '@/platform/shell.ts'
import { trackFiles, isInlineTrack, isKeptTrack, blobFromDataUrl } from '@/platform/trackFiles.ts'
import type { UserTrack } from '@/sound/tracks.ts'

/** Keeps the music file and answers the track with an address that plays. Rejects when the file cannot be kept. */
export async function keepTrack(track: UserTrack): Promise<UserTrack> {
  if (!isInlineTrack(track)) return track
  const file = await blobFromDataUrl(track.src)
  await trackFiles.put(track.id, file)
  return { ...track, src: URL.createObjectURL(file) }
}

/**
 * Addresses that play, by track id. Null stands for a track whose file is gone. Files that no track names any more are
 * removed here and not when a track is removed, so that an undone removal still plays.
 */
export async function openTracks(
  playlist: readonly UserTrack[],
): Promise<ReadonlyMap<string, string | null>> {
  const opened = await Promise.all(
    playlist.map(async (track): Promise<[string, string | null]> => {
      try {
        if (!isKeptTrack(track)) return [track.id, (await keepTrack(track)).src]
        const file = await trackFiles.get(track.id)
        return [track.id, file ? URL.createObjectURL(file) : null]
      } catch (error) {
        console.error(`The music file "${track.id}" could not be opened:`, error)
        return [track.id, track.src]
      }
    }),
  )
  await removeUnused(playlist)
  return new Map(opened)
}

async function removeUnused(playlist: readonly UserTrack[]): Promise<void> {
  try {
    const unlisted = (await trackFiles.ids()).filter((id) => !playlist.some((track) => track.id === id))
    if (unlisted.length === 0) return
    // The way back to before a restore leads to the songs of that time, too.
    const kept = (await getStorageInfo())?.copies?.flatMap(({ songs }) => songs) ?? []
    await Promise.all(unlisted.filter((id) => !kept.includes(id)).map((id) => trackFiles.remove(id)))
  } catch {
    // The next start tries again.
  }
}

/** The stored form: an address of this page's life means nothing to the next one. */
export const storedTrack = (track: UserTrack): UserTrack =>
  track.src.startsWith('blob:') ? { ...track, src: keptSongSource + track.id } : track
