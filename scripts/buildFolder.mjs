// What a folder was built from, and whether an application runs from it.
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'

const sourceFolders = ['app', 'bridge', 'public', 'src']
const sourceFiles = [
  'index.html',
  'package.json',
  'node_modules/.package-lock.json',
  'tsconfig.json',
  'vite.config.ts',
  'scripts/build.mjs',
]

const STAMP = '.built-from'
/** Held by every application that runs from the folder (`app/buildLock.ts`), or by one build alone. */
const LOCK = '.in-use'
/** For an application that is just ending. */
const END_WAIT_MS = 1000
const BUILD_WAIT_MS = 300_000

/** Of the contents: the times of files say nothing after a checkout or with a wrong clock. */
function fingerprint() {
  const inFolders = sourceFolders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((name) => join(folder, name)),
  )
  const hash = createHash('sha256')
  for (const path of [...sourceFiles, ...inFolders.toSorted()])
    if (statSync(path, { throwIfNoEntry: false })?.isFile())
      hash.update(`\0${path}\0`).update(readFileSync(path))
  return hash.digest('hex')
}

/** @param {string} folder */
export function isCurrent(folder) {
  const stamp = join(folder, STAMP)
  return existsSync(stamp) && readFileSync(stamp, 'utf8') === fingerprint()
}

/** Null while an application runs from the folder; another build is waited for. @param {string} folder */
function lockAlone(folder) {
  mkdirSync(folder, { recursive: true })
  const lock = new Database(join(folder, LOCK), { timeout: END_WAIT_MS })
  try {
    // In memory: a journal would be one more file in the folder.
    return lock.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE')
  } catch (error) {
    if (error.code !== 'SQLITE_BUSY') throw error
    lock.exec(`PRAGMA busy_timeout = ${BUILD_WAIT_MS}; SELECT 1 FROM sqlite_schema`).close()
    return null
  }
}

/** @param {string} folder */
export const isInUse = (folder) => !lockAlone(folder)?.close()

/**
 * Empties the folder and has it filled. Answers false, with nothing touched, when it is in use.
 * @param {string} folder @param {() => Promise<void>} fill
 */
export async function renew(folder, fill) {
  const lock = lockAlone(folder)
  if (!lock) return false
  const sources = fingerprint()
  // The stamp goes first and comes last: a build that is broken off has none.
  for (const name of [STAMP, ...readdirSync(folder)])
    if (name !== LOCK) rmSync(join(folder, name), { recursive: true, force: true })
  await fill()
  writeFileSync(join(folder, STAMP), sources)
  lock.close()
  return true
}
