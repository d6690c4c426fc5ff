import { createHash } from 'node:crypto'
import { existsSync, readFileSync, realpathSync, statSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, join, relative } from 'node:path'
import browsers from '../../config/browsers.json'
import { findProgram } from '../programs.ts'
import { NoWindowError } from './noWindow.ts'

const LONGEST_SCRIPT_BYTES = 20_000

/**
 * The folder of a browser that is a snap, as Ubuntu's Chromium is; null for any other. A snap has a /tmp of its own, and
 * may write to nothing in the home folder that begins with a dot.
 */
export function snapFolder(executable: string): string | null {
  const real = realpathSync(executable)
  // Either a link to the program that runs all snaps, or a script that hands on to such a link.
  const script = statSync(real).size < LONGEST_SCRIPT_BYTES ? readFileSync(real, 'utf8') : ''
  const name =
    basename(real) === 'snap' ? basename(executable) : /^\s*exec \/snap\/bin\/([\w-]+)/m.exec(script)?.[1]
  return name ? join(homedir(), 'snap', name, 'common') : null
}

/** Where the browser keeps page storage: in the data folder, if it may write there. */
export function profileOf(executable: string, userData: string): string {
  const snap = snapFolder(executable)
  const isHiddenOrOutside = relative(homedir(), userData).startsWith('.')
  if (!snap || !isHiddenOrOutside) return join(userData, 'browser')
  return join(snap, `pellmora-${createHash('sha256').update(userData).digest('hex').slice(0, 16)}`)
}

/** A snap comes last, unless it already keeps the page storage of this data folder. */
export function findBrowser(userData?: string): string {
  const chosen = process.env.PELLMORA_BROWSER
  const names: readonly string[] = chosen
    ? [chosen]
    : (browsers[process.platform as keyof typeof browsers] ?? [])
  const found = names.map(findProgram).filter((path) => path !== null)
  const usual = found.find((path) => !snapFolder(path)) ?? found[0]
  if (!usual)
    throw new NoWindowError(
      chosen ? `There is no program ${chosen}.` : 'No browser was found on this machine.',
    )
  if (!userData) return usual
  return [usual, ...found].find((path) => existsSync(join(profileOf(path, userData), 'Local State'))) ?? usual
}
