import type { Note, StoredBody } from './note.ts'
import { notesService } from './notesService.ts'

/** A long text takes several frames to cross from the main process. */
const keptBodies = 10
const bodies = new Map<string, Promise<StoredBody | undefined>>()

/** The note's text; one that was read before is read again only when the note has changed since. */
export async function readBody({
  id,
  updated_at,
}: Pick<Note, 'id' | 'updated_at'>): Promise<StoredBody | undefined> {
  const held = bodies.get(id)
  const body = await held?.catch(() => undefined)
  if (body?.updated_at === updated_at) return body
  // Somebody else may have asked for the same text meanwhile.
  const newer = bodies.get(id)
  const reading = newer && newer !== held ? newer : notesService.getBody(id)
  bodies.delete(id)
  bodies.set(id, reading)
  for (const oldest of bodies.keys()) if (bodies.size > keptBodies) bodies.delete(oldest)
  return reading
}

/** The text of a note that is still on its way to the disk. */
export const holdBody = (id: string, body: StoredBody) => void bodies.set(id, Promise.resolve(body))

/** The note was written since. */
export const forgetBody = (id: string) => void bodies.delete(id)

/** Called when the pointer reaches the note: the press comes a moment later. */
export const readBodyAhead = (note: Pick<Note, 'id' | 'updated_at'>) =>
  void readBody(note).catch(() => undefined)
