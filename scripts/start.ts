/** Opens the application, built anew if something has changed. With --dev the pages reload as they are edited. */
import { spawn, type ChildProcess } from 'node:child_process'
import { watch } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { openVirtualDisplay } from '../tests/browser/virtualDisplay.ts'
import { step } from './steps.ts'

const isDev = process.argv.includes('--dev')
const build = isDev ? 'dist-dev' : 'dist'
const env: NodeJS.ProcessEnv = { ...process.env }

if (process.platform === 'linux' && !env.DISPLAY && !env.WAYLAND_DISPLAY) {
  const display = await openVirtualDisplay()
  env.DISPLAY = display.name
  console.log(`\n▸ This machine has no screen: Pellmora runs on the virtual display ${display.name}.`)
}

if (isDev) {
  // Only here: this process stays for as long as the application runs.
  const { createServer } = await import('vite')
  const server = await createServer()
  await server.listen()
  env.PELLMORA_DEV_SERVER = server.resolvedUrls?.local[0]?.replace(/\/$/, '')
  // Unfinished code never meets the data of every day.
  env.PELLMORA_USER_DATA ??= join(homedir(), '.pellmora-dev')
  console.log(`\n▸ Data of development runs: ${env.PELLMORA_USER_DATA}`)
}
await step('Getting ready', ['scripts/build.mjs', '--out', build, isDev ? '--main-only' : '--for-start'])

let app: ChildProcess
let restarting = false

function open(): void {
  app = spawn(process.execPath, ['--enable-source-maps', `${build}/app/main.js`], { stdio: 'inherit', env })
  app.once('exit', (code) => {
    if (!restarting) process.exit(code ?? 1)
    restarting = false
    open()
  })
}

console.log('\n▸ Pellmora is opening. Close its window to end.')
open()
// The terminal sends the other two to the application as well.
process.on('SIGTERM', () => app.kill())
for (const signal of ['SIGINT', 'SIGHUP'] as const) process.on(signal, () => {})

if (isDev) {
  let timer: NodeJS.Timeout | undefined
  const changed = () => {
    clearTimeout(timer)
    timer = setTimeout(() => {
      const rebuild = spawn(process.execPath, ['scripts/build.mjs', '--out', build, '--main-only'], {
        stdio: 'inherit',
      })
      rebuild.once('exit', (code) => {
        if (code !== 0) return
        console.log('\n▸ The main process changed; opening again.')
        restarting = true
        app.kill()
      })
    }, 200)
  }
  for (const folder of ['app', 'bridge']) watch(folder, { recursive: true }, changed)
}
