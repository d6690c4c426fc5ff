import { randomUUID } from 'node:crypto'
import {
  closeSync,
  fsyncSync,
  ftruncateSync,
  mkdirSync,
  openSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
  writeSync,
} from 'node:fs'
import { dirname, join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

const codeOf = (error: unknown): string => (error as NodeJS.ErrnoException | null)?.code ?? ''

/** Why a file was not written, for the person who wanted it. */
export function whyNotWritten(error: unknown): string {
  switch (codeOf(error)) {
    case 'ENOSPC':
    case 'EDQUOT':
      return 'There is not enough free space on that disk.'
    case 'EACCES':
    case 'EPERM':
    case 'EROFS':
      return 'This PC does not allow writing there.'
    case 'ENOENT':
      return 'That folder is not there any more.'
    default:
      return error instanceof Error ? error.message : ''
  }
}

/** Some drives cannot be told to write at once. Only a write that has failed is of interest. */
function flush(handle: number): void {
  try {
    fsyncSync(handle)
  } catch (error) {
    if (['EIO', 'ENOSPC', 'EDQUOT'].includes(codeOf(error))) throw error
  }
}

/** Makes a rename outlast a power cut, where the drive can do that. Windows has no such call and needs none. */
export function flushFolder(folder: string): void {
  if (process.platform === 'win32') return
  try {
    const handle = openSync(folder, 'r')
    try {
      fsyncSync(handle)
    } finally {
      closeSync(handle)
    }
  } catch {
    // The file itself is whole and in its place.
  }
}

/** Virus scanners and cloud folders hold a fresh file for a moment; a short retry gets past them. */
const RENAME_RETRIES_MS = [50, 150, 400, 1000]
const PIECE = 1 << 20

/** A file that takes its place only once it is whole; until then the one that stood there stays. */
export class NewFile {
  private readonly partial: string
  private readonly note: string | null
  private handle: number | null
  private waiting: string[] = []
  private waitingLength = 0
  private written = 0

  /** Only this user can read it, wherever it lies. */
  constructor(private readonly path: string) {
    this.partial = `${path}.${process.pid}.tmp`
    this.note = noteUnfinished(this.partial)
    this.handle = openSync(this.partial, 'w', 0o600)
  }

  write(content: string | Uint8Array): void {
    if (typeof content !== 'string') return this.put(content)
    this.waiting.push(content)
    this.waitingLength += content.length
    if (this.waitingLength >= PIECE) this.putWaiting()
  }

  /** The place up to which it has been written, for `backTo`. */
  mark(): number {
    this.putWaiting()
    return this.written
  }

  /** Takes back what was written after the mark. */
  backTo(mark: number): void {
    this.waiting = []
    this.waitingLength = 0
    ftruncateSync(this.handle!, mark)
    this.written = mark
  }

  private putWaiting(): void {
    const text = this.waiting.join('')
    this.waiting = []
    this.waitingLength = 0
    if (text) this.put(Buffer.from(text))
  }

  private put(bytes: Uint8Array): void {
    for (let at = 0; at < bytes.length;) {
      const count = writeSync(this.handle!, bytes, at, bytes.length - at, this.written)
      at += count
      this.written += count
    }
  }

  async finish(): Promise<void> {
    this.putWaiting()
    flush(this.handle!)
    this.close()
    await renameWithRetry(this.partial, this.path)
    flushFolder(dirname(this.path))
    this.forgetNote()
  }

  /** Without effect once it is finished. */
  discard(): void {
    this.close()
    rmSync(this.partial, { force: true })
    this.forgetNote()
  }

  private close(): void {
    if (this.handle !== null) closeSync(this.handle)
    this.handle = null
  }

  private forgetNote(): void {
    if (this.note) rmSync(this.note, { force: true })
  }
}

/** Writes the whole file or leaves the one that stood there. */
export async function writeWholeFile(path: string, content: string | Uint8Array): Promise<void> {
  const file = new NewFile(path)
  try {
    file.write(content)
    await file.finish()
  } finally {
    file.discard()
  }
}

async function renameWithRetry(from: string, to: string): Promise<void> {
  for (const delay of RENAME_RETRIES_MS) {
    try {
      return renameSync(from, to)
    } catch (error) {
      if (!['EPERM', 'EACCES', 'EBUSY'].includes(codeOf(error))) throw error
      await wait(delay)
    }
  }
  renameSync(from, to)
}

let notes: string | null = null

/**
 * Removes what a kill has left half written, also beside the user's own files, of which there are notes. For the
 * process that holds the data folder.
 */
export function clearUnfinished(userData: string): void {
  notes = join(userData, 'unfinished')
  mkdirSync(notes, { recursive: true, mode: 0o700 })
  const left = readdirSync(notes).map((name) => join(notes!, name))
  for (const path of [...left.map((note) => readFileSync(note, 'utf8')), ...partialsIn(userData)])
    if (path.endsWith('.tmp')) rmSync(path, { force: true })
  for (const note of left) rmSync(note, { force: true })
}

const partialsIn = (folder: string): string[] =>
  readdirSync(folder)
    .filter((name) => name.endsWith('.tmp'))
    .map((name) => join(folder, name))

function noteUnfinished(partial: string): string | null {
  if (!notes || dirname(partial) === dirname(notes)) return null
  const note = join(notes, randomUUID())
  try {
    writeFileSync(note, partial)
    return note
  } catch {
    // The file may lie on another drive that has room.
    return null
  }
}
