// Builds the pages into dist/ and the main process into dist/app/. Another folder: --out dist-mine
import { cpSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { build as bundle } from 'esbuild'
import { build as buildPages } from 'vite'

/** @param {string} folder */
export async function buildMain(folder) {
  const common = {
    bundle: true,
    logLevel: 'warning',
    alias: { '@bridge': './bridge' },
    legalComments: 'none',
  }
  await Promise.all([
    bundle({
      ...common,
      entryPoints: ['app/main.ts'],
      outfile: `${folder}/app/main.js`,
      platform: 'node',
      target: 'node20',
      format: 'esm',
      packages: 'external',
      sourcemap: true,
    }),
    bundle({
      ...common,
      entryPoints: ['app/page/appBridge.ts'],
      outfile: `${folder}/app/appBridge.js`,
      format: 'iife',
      target: 'chrome120',
    }),
  ])
  cpSync('app/assets', `${folder}/app/assets`, { recursive: true })
}

/** @param {string} folder */
export async function build(folder = 'dist') {
  await buildPages({ logLevel: 'warn', build: { outDir: folder, emptyOutDir: true } })
  await buildMain(folder)
}

if (import.meta.filename === process.argv[1]) {
  const { values } = parseArgs({
    options: { out: { type: 'string', default: 'dist' }, 'main-only': { type: 'boolean', default: false } },
  })
  await (values['main-only'] ? buildMain(values.out) : build(values.out))
}
