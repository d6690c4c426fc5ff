import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import packageFile from '../package.json'
import { environment } from './environment.ts'
import { startApp } from './startApp.ts'

const preload = readFileSync(new URL('./appBridge.js', import.meta.url), 'utf8')

await startApp({
  // The build puts the pages into the folder above this module.
  pages: fileURLToPath(new URL('..', import.meta.url)),
  assets: fileURLToPath(new URL('./assets', import.meta.url)),
  preload: `{ const testFlags = ${JSON.stringify(environment.testFlags)};\n${preload} }`,
  version: packageFile.version,
}).catch((error: unknown) => {
  console.error('Pellmora could not start:', error)
  process.exit(1)
})
