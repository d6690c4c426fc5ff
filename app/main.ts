import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import packageFile from '../package.json'
import { holdBuild } from './buildLock.ts'
import { environment } from './environment.ts'
import { NoWindowError } from './shell/browser/noWindow.ts'
import { startApp } from './startApp.ts'

// What is typed into a window is worth more than whatever failed here.
process.on('unhandledRejection', (error) => console.error('Something failed unheard:', error))

// The build puts the pages into the folder above this module.
const pages = fileURLToPath(new URL('..', import.meta.url))
holdBuild(pages)

const preload = readFileSync(new URL('./appBridge.js', import.meta.url), 'utf8')

await startApp({
  pages,
  assets: fileURLToPath(new URL('./assets', import.meta.url)),
  preload: `{ const testFlags = ${JSON.stringify(environment.testFlags)};\n${preload} }`,
  version: packageFile.version,
}).catch((error: unknown) => {
  console.error('Pellmora could not start:', error instanceof NoWindowError ? error.message : error)
  process.exit(1)
})
