// Builds the pages into dist/ and the main process into dist/app/. Another folder: --out dist-mine
import { cpSync, rmSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { build as bundle } from 'esbuild'
import { build as buildPages } from 'vite'

/** @param {string} folder */
export async function buildMain(folder) {
  rmSync(`${folder}/app`, { recursive: true, force: true })
  const common = {
    bundle: true,
    logLevel: 'warning',
    alias: { '@bridge': './bridge' },
    legalComments: 'none',
  }
  await Promise.all([
    bundle({
      ...common,
      entryPoints: { main: 'app/main.ts', messageLoop: 'app/shell/windows/messageLoop.ts' },
      outdir: `${folder}/app`,
      // What only some systems need, or only later, stands in files of its own.
      splitting: true,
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
