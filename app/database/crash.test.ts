/*
 * Kills a real writing process with SIGKILL and checks what its database holds afterwards. Each
 * round spawns the bundled writer, waits until that process has recorded a write, kills it a
 * moment later and opens the same folder here. The writer appends an id to `answered.txt` after
 * the write has resolved, so that list is the least the store must contain. Folder and list are
 * kept across the rounds, so later rounds also check what earlier ones wrote. The second test uses
 * the writer as the living owner of a store that somebody else tries to open.
 */
import { spawn } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build } from 'esbuild'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { DatabaseManager } from './DatabaseManager.ts'
import { StoreInUseError } from './StoreEngine.ts'
import { openStore, testFolder } from './testStore.ts'

const fromHere = (path: string) => fileURLToPath(new URL(path, import.meta.url))
/** Compiled once: the many processes then start in a moment. It finds its packages only from within the repository. */
const WRITER = fromHere(`../../node_modules/.cache/killed-writer-${process.pid}.mjs`)
const KILLS = 10

beforeAll(() =>
  build({
    entryPoints: [fromHere('killedWriter.ts')],
    outfile: WRITER,
    bundle: true,
    platform: 'node',
    format: 'esm',
    external: ['better-sqlite3'],
  }),
)
afterAll(() => rmSync(WRITER, { force: true }))

function answeredIn(folder: string): string[] {
  const path = join(folder, 'answered.txt')
  // The piece after the last newline is empty or half written, so it is dropped: `0-0\n0-1\n0-`
  // gives `0-0` and `0-1`.
  return existsSync(path) ? readFileSync(path, 'utf8').split('\n').slice(0, -1) : []
}

/** Resolves once the process writes; the answer kills it. */
async function startWriter(folder: string, round: number): Promise<() => Promise<void>> {
  const child = spawn(process.execPath, [WRITER, folder, String(round)])
  let errors = ''
  child.stderr.on('data', (chunk) => (errors += chunk))
  const closed = new Promise<void>((resolve) => child.on('close', () => resolve()))
  // Earlier rounds left their ids in the list, so only this round's prefix shows that the new
  // process writes.
  const hasWritten = () => answeredIn(folder).some((id) => id.startsWith(`${round}-`))
  await vi.waitFor(() => expect(hasWritten(), errors).toBe(true), { timeout: 20_000, interval: 5 })
  return async () => {
    // A writer that had ended by itself would make the round prove nothing about a kill.
    expect(child.exitCode, errors).toBe(null)
    child.kill('SIGKILL')
    await closed
  }
}

test(
  'a process killed in the middle of its writes loses no answered write and leaves no half of one',
  { timeout: 120_000 },
  async () => {
    const folder = testFolder()
    for (let round = 0; round < KILLS; round += 1) {
      const kill = await startWriter(folder, round)
      // From 20 ms in round 0 to 137 ms in round 9, so the kills fall at different points of the
      // writing.
      await new Promise((resolve) => setTimeout(resolve, 20 + round * 13))
      await kill()

      const store = await openStore(folder)
      expect(store._get('PRAGMA integrity_check')).toEqual({ integrity_check: 'ok' })
      const notes = store._all<{ id: string; content: string }>('SELECT id, content FROM notes')
      const stored = new Map(notes.map(({ id, content }) => [id, content]))
      // Only this direction is checked: a kill between the commit and the append leaves a stored
      // note that is not in the list.
      expect(answeredIn(folder).filter((id) => stored.get(id) !== id.repeat(2000))).toEqual([])
      const labelled = store._all<{ note_id: string }>('SELECT note_id FROM note_labels')
      expect(new Set(labelled.map(({ note_id }) => note_id))).toEqual(new Set(stored.keys()))
      store.close()
    }
    expect(answeredIn(folder).length).toBeGreaterThan(KILLS * 3)
  },
)

test(
  'a second process is refused while the first lives, and takes over when it dies',
  { timeout: 60_000 },
  async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const folder = testFolder()
    const kill = await startWriter(folder, 0)
    const refused = new DatabaseManager({ folder })
    await expect(refused.init()).rejects.toBeInstanceOf(StoreInUseError)
    await expect(refused.query('SELECT 1')).rejects.toMatchObject({ code: 'store-in-use' })

    await kill()
    const store = await openStore(folder)
    expect(await store.query('SELECT COUNT(*) > 0 AS written FROM notes')).toEqual([{ written: 1 }])
  },
)
