// Puts in place what the other scripts need: packages, the native database module, a browser and a display.
import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync, readFileSync } from 'node:fs'
import { delimiter, isAbsolute, join } from 'node:path'

const say = (/** @type {string} */ text) => console.log(`\n▸ ${text}`)

/** @param {string} complaint */
function stop(complaint) {
  console.error(`\n${complaint}\n`)
  process.exit(1)
}

/** @param {string} command @param {string[]} args @param {{ env?: NodeJS.ProcessEnv, cwd?: string }} [options] */
function run(command, args, options) {
  const { status } = spawnSync(command, args, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    ...options,
  })
  if (status !== 0) stop(`"${command} ${args.join(' ')}" failed.`)
}

/**
 * Whether a script ends well. In a process of its own: one that has met the old database module cannot load the new one.
 * @param {string} script
 */
const holds = (script) => spawnSync(process.execPath, ['--input-type=module', '-e', script]).status === 0

const isRunning = () =>
  holds("import { isInUse } from './scripts/buildFolder.mjs'; if (!isInUse('dist')) process.exit(1)")

/** @param {string} path @returns {Record<string, { version?: string, optional?: boolean }> | null} */
function readLock(path) {
  return existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')).packages : null
}

/** @param {string} folder @param {string} why */
function installPackages(folder, why) {
  const installed = readLock(join(folder, 'node_modules/.package-lock.json'))
  const wanted = Object.entries(readLock(join(folder, 'package-lock.json')) ?? {}).filter(
    ([path]) => path !== '',
  )
  const missing = wanted.some(
    ([path, { version, optional }]) =>
      installed?.[path]?.version !== version && !(optional && !installed?.[path]),
  )
  if (installed && !missing) return
  // The application loads some of its packages only when it needs them.
  if (folder === '.' && installed && isRunning())
    return say('Pellmora is running. The packages that have changed are installed once it has been closed.')
  say(`Installing packages (${why})`)
  // A folder that is in use is brought up to date in place.
  run('npm', [installed ? 'install' : 'ci', '--no-audit', '--no-fund'], { cwd: folder })
}

/** What runs the hosted project on this machine. The application itself never needs it. */
export const prepareCloud = () =>
  installPackages('cloud', 'a database server and what else the local cloud needs, 200 MB')

function buildNativeModule() {
  const loads = () => holds("import Database from 'better-sqlite3'; new Database(':memory:').close()")
  if (loads()) return
  // An npm that runs no install scripts leaves it unbuilt; another version of Node.js leaves it unusable.
  say('Building the database module for this Node.js')
  run('npm', ['rebuild', 'better-sqlite3', '--foreground-scripts'])
  if (!loads()) stop('The database module could not be built. It needs python3, make and a C++ compiler.')
}

/** @param {string} name */
function hasProgram(name) {
  const paths = isAbsolute(name)
    ? [name]
    : (process.env.PATH ?? '').split(delimiter).map((folder) => join(folder, name))
  return paths.some((path) => {
    try {
      accessSync(path, constants.X_OK)
      return true
    } catch {
      return false
    }
  })
}

/** @param {boolean} virtualDisplay */
function installPrograms(virtualDisplay) {
  /** @type {Record<string, string[]>} */
  const browsers = JSON.parse(readFileSync('app/config/browsers.json', 'utf8'))
  // Installing another one would not help a choice that is wrong; the application says so.
  const hasBrowser =
    Boolean(process.env.PELLMORA_BROWSER) || (browsers[process.platform] ?? []).some(hasProgram)
  const missing = hasBrowser ? [] : ['chromium', 'fonts-noto-color-emoji']
  if (virtualDisplay) {
    if (!hasProgram('Xvfb')) missing.push('xvfb')
    if (!hasProgram('openbox')) missing.push('openbox')
    if (!hasProgram('dbus-daemon')) missing.push('dbus-daemon')
  }
  if (missing.length === 0) return
  if (process.platform !== 'linux')
    stop(
      'Pellmora opens its windows with Microsoft Edge, Chrome or Chromium. Install one of them, or set PELLMORA_BROWSER to the path of yours, and start again.',
    )
  const isDebian = hasProgram('apt-get')
  if (!isDebian)
    stop(`Install these programs with your package manager and start again: ${missing.join(', ')}`)
  if (process.getuid?.() !== 0)
    stop(
      `Some programs are missing. Install them with this command and start again:\n\n  sudo apt-get install ${missing.join(' ')}`,
    )
  say(`Installing ${missing.join(', ')}`)
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  run('apt-get', ['update', '-qq'], { env })
  run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...missing], { env })
}

/** @param {'own-display' | 'this-display' | 'no-window'} display */
export function prepare(display) {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19))
    stop(`Pellmora needs Node.js 20.19 or newer; this is ${process.version}.`)
  installPackages('.', 'the first time takes a minute or two: the database module may be compiled')
  buildNativeModule()
  if (display !== 'no-window') installPrograms(display === 'own-display')
}

export const needsVirtualDisplay = () =>
  process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY
