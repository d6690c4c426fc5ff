import { join } from 'node:path'
import Database from 'better-sqlite3'

/**
 * Keeps `scripts/build.mjs` out of the folder from which this process still reads its pages. The lock is SQLite's, on an
 * empty file: any number of applications share it, and it goes with the process, however that ends.
 */
export function holdBuild(folder: string): void {
  try {
    const lock = new Database(join(folder, '.in-use'))
    lock.exec('BEGIN; SELECT 1 FROM sqlite_schema')
    process.once('exit', () => lock.close())
  } catch (error) {
    console.warn('The build is not protected from being replaced:', error)
  }
}
