import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/**
 * The environment of a browser that keeps no reports of crashes: they hold pieces of the page's memory, so also of an open
 * diary, and would lie in a folder of the browser's own. A file stands where they would go. (The switch against
 * reports lets the browser's helpers crash at once.)
 */
export function withoutCrashReports(profile: string): NodeJS.ProcessEnv {
  const folder = join(profile, 'Crash Reports')
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, 'pending'), '')
  return { ...process.env, BREAKPAD_DUMP_LOCATION: folder }
}
