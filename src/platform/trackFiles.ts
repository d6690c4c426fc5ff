import { isRecord, parseJson } from './pageStorage.ts'

/**
 * The user's own music. A song is as large as all of page storage, so the settings text only names its tracks and the
 * bytes stand in the page's object database, by track id.
 */
export type TrackFiles = {
  /** Rejects when the file cannot be kept. */
  put(id: string, file: Blob): Promise<void>
  get(id: string): Promise<Blob | undefined>
  remove(id: string): Promise<void>
  ids(): Promise<readonly string[]>
}

const storeName = 'tracks'

function openFiles(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('pellmora-music', 1)
    request.onupgradeneeded = () => request.result.createObjectStore(storeName)
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
    request.onblocked = () => reject(new Error('The music files are in use.'))
  })
}

async function inFiles<T>(
  mode: IDBTransactionMode,
  act: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const database = await openFiles()
  try {
    return await new Promise<T>((resolve, reject) => {
      const transaction = database.transaction(storeName, mode)
      const request = act(transaction.objectStore(storeName))
      // A full disk shows only when the transaction closes, after the request has succeeded.
      transaction.oncomplete = () => resolve(request.result)
      transaction.onabort = () => reject(transaction.error)
    })
  } finally {
    database.close()
  }
}

export const trackFiles: TrackFiles = {
  put: async (id, file) => void (await inFiles('readwrite', (store) => store.put(file, id))),
  get: (id) => inFiles('readonly', (store) => store.get(id) as IDBRequest<Blob | undefined>),
  remove: async (id) => void (await inFiles('readwrite', (store) => store.delete(id))),
  ids: async () => (await inFiles('readonly', (store) => store.getAllKeys())).map(String),
}

/** Stands in the stored settings where the bytes of a track would. */
export const keptTrackSource = 'kept-track:'

type StoredTrack = { readonly id: string; readonly src: string }
const isTrack = (value: unknown): value is StoredTrack =>
  isRecord(value) && typeof value.id === 'string' && typeof value.src === 'string'

export const isInlineTrack = (track: { readonly src: string }): boolean => track.src.startsWith('data:')
export const isKeptTrack = (track: { readonly src: string }): boolean => track.src.startsWith(keptTrackSource)

export const blobFromDataUrl = async (address: string): Promise<Blob> => {
  const [head = '', body = ''] = address.split(',', 2)
  const type = /^data:([^;,]*)/.exec(head)?.[1] ?? ''
  const text = head.endsWith(';base64') ? atob(body) : decodeURIComponent(body)
  return new Blob([Uint8Array.from(text, (character) => character.charCodeAt(0))], { type })
}

async function dataUrlFromBlob(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer())
  let text = ''
  // One call may take only so many arguments.
  for (let at = 0; at < bytes.length; at += 0x8000)
    text += String.fromCharCode(...bytes.subarray(at, at + 0x8000))
  return `data:${file.type || 'audio/mpeg'};base64,${btoa(text)}`
}

/** Settings text for a backup: every track carries its bytes. A track whose file is gone stays out. */
export async function withTrackBytes(settingsText: string, files: TrackFiles = trackFiles): Promise<string> {
  return mapTracks(settingsText, async (track) => {
    if (!isKeptTrack(track)) return track
    const file = await files.get(track.id)
    return file ? { ...track, src: await dataUrlFromBlob(file) } : null
  })
}

/** Settings text from a backup: the bytes go to the files. A track that cannot be kept stays out. */
export async function withTracksKept(settingsText: string, files: TrackFiles = trackFiles): Promise<string> {
  return mapTracks(settingsText, async (track) => {
    if (!isInlineTrack(track)) return track
    await files.put(track.id, await blobFromDataUrl(track.src))
    return { ...track, src: keptTrackSource + track.id }
  })
}

async function mapTracks(
  text: string,
  change: (track: StoredTrack) => Promise<StoredTrack | null>,
): Promise<string> {
  const settings = parseJson(text)
  if (!isRecord(settings) || !Array.isArray(settings.playlist) || settings.playlist.length === 0) return text
  const tracks = await Promise.all(
    settings.playlist.filter(isTrack).map((track) =>
      change(track).catch((error: unknown) => {
        console.error(`The music file "${track.id}" could not be moved:`, error)
        return null
      }),
    ),
  )
  return JSON.stringify({ ...settings, playlist: tracks.filter((track) => track !== null) })
}
