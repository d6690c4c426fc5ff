// Runs a TypeScript script of this project on a machine that may have nothing but Node.js yet:
// node scripts/run.mjs scripts/start.ts
import { spawn } from 'node:child_process'
import { needsVirtualDisplay, prepare, prepareCloud } from './prepare.mjs'

const [script = '', ...args] = process.argv.slice(2)
const startsCloud = script === 'cloud/start.ts'
// Everything but the application itself always runs on a display of its own.
const ownDisplay = process.platform === 'linux' && (script !== 'scripts/start.ts' || needsVirtualDisplay())
prepare(startsCloud ? 'no-window' : ownDisplay ? 'own-display' : 'this-display')
if (startsCloud || script === 'scripts/test.ts') prepareCloud()

const child = spawn(process.execPath, ['--import', 'tsx', script, ...args], { stdio: 'inherit' })
// The terminal sends these to both; this process waits for the other one to end in order.
for (const signal of ['SIGINT', 'SIGHUP', 'SIGTERM'])
  process.on(signal, () => signal === 'SIGTERM' && child.kill(signal))
child.on('exit', (code) => process.exit(code ?? 1))
