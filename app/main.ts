import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { environment } from './environment.ts'
import { startApp } from './startApp.ts'

/** The build's folder: the pages and, in `app/`, this module. */
const dist = fileURLToPath(new URL('..', import.meta.url))

await startApp({
  environment,
  pages: dist,
  assets: fileURLToPath(new URL('./assets', import.meta.url)),
  preload: `{ const testFlags = ${JSON.stringify(environment.testFlags)};\n${readFileSync(new URL('./appBridge.js', import.meta.url), 'utf8')} }`,
})
