/*
 * Checks the session file by opening further storages on the same folder, which stand for the next
 * start of the program. Each test gets a temporary folder of its own, and the files in it are
 * really written.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createSecretBox } from '../shell/secretBox.ts'
import { writeWholeFile } from '../wholeFile.ts'
import { makeStorage, type SessionStorage } from './sessionStorage.ts'

// With spy the real function keeps running until a test replaces a call.
vi.mock('../wholeFile.ts', { spy: true })

const secrets = createSecretBox(Buffer.alloc(32, 1))
let folder: string
const path = () => join(folder, 'auth-session.bin')

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'session-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

it('keeps the session for the next start, unreadable to others', async () => {
  const storage = makeStorage(folder, secrets)
  // Three changes without waiting in between: the file must end up with the later value of a.
  await Promise.all([storage.setItem('a', 'first'), storage.setItem('a', 'token'), storage.setItem('b', 'x')])
  expect(readFileSync(path(), 'utf8')).not.toContain('token')
  expect(makeStorage(folder, secrets).getItem('a')).toBe('token')

  await storage.removeItem('a')
  expect(existsSync(path())).toBe(true)
  await storage.removeItem('b')
  expect(existsSync(path())).toBe(false)
})

it.each([
  ['a newer one', 'newer', (storage: SessionStorage) => storage.setItem('a', 'newer')],
  ['a sign-out', null, (storage: SessionStorage) => storage.clear()],
])('an older session whose file is held for a moment does not outlast %s', async (_case, left, follow) => {
  // Holds the next write for 50 ms; the inner call reaches the real function, as Once is used up
  // by then. A save that fixed its content when asked for and did not queue would put the older
  // session on top of what follows.
  vi.mocked(writeWholeFile).mockImplementationOnce(async (...file) => {
    await wait(50)
    await writeWholeFile(...file)
  })
  const storage = makeStorage(folder, secrets)
  await Promise.all([storage.setItem('a', 'older'), follow(storage)])
  expect(makeStorage(folder, secrets).getItem('a')).toBe(left)
})

it('starts empty with a file that another user has sealed', async () => {
  await makeStorage(folder, secrets).setItem('a', 'token')
  // A box with another key cannot open the file. Reading leaves the file alone, so the right key
  // still finds the token afterwards.
  const other = makeStorage(folder, createSecretBox(Buffer.alloc(32, 2)))
  expect(other.getItem('a')).toBeNull()
  expect(makeStorage(folder, secrets).getItem('a')).toBe('token')
})

it('writes nothing without encryption', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const storage = makeStorage(folder, null)
  await storage.setItem('a', 'token')
  expect(storage.getItem('a')).toBe('token')
  expect(existsSync(path())).toBe(false)
  expect(warn).toHaveBeenCalledOnce()
  warn.mockRestore()
})
