import { keptSongSource } from '@bridge/ownSongs.ts'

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

export const isInlineTrack = (track: { readonly src: string }): boolean => track.src.startsWith('data:')
export const isKeptTrack = (track: { readonly src: string }): boolean => track.src.startsWith(keptSongSource)

export const blobFromDataUrl = async (address: string): Promise<Blob> => {
  const [head = '', body = ''] = address.split(',', 2)
  const type = /^data:([^;,]*)/.exec(head)?.[1] ?? ''
  const text = head.endsWith(';base64') ? atob(body) : decodeURIComponent(body)
  // Many times as fast for a whole song as `Uint8Array.from`.
  const bytes = new Uint8Array(text.length)
  for (let at = 0; at < text.length; at++) bytes[at] = text.charCodeAt(at)
  return new Blob([bytes], { type })
}

export async function dataUrlFromBlob(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer())
  let text = ''
  // One call may take only so many arguments.
  for (let at = 0; at < bytes.length; at += 0x8000)
    text += String.fromCharCode(...bytes.subarray(at, at + 0x8000))
  return `data:${file.type || 'audio/mpeg'};base64,${btoa(text)}`
}
