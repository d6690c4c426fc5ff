// Builds the pages into dist/ and the main process into dist/app/. Another folder: --out dist-mine
import { cpSync, rmSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { isCurrent, renew } from './buildFolder.mjs'

/** @param {string} folder */
async function buildMain(folder) {
  const { build: bundle } = await import('esbuild')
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

/** @param {string} folder @param {boolean} galleries */
async function build(folder, galleries) {
  console.log(`Building ${folder} …`)
  const { build: buildPages } = await import('vite')
  const mode = galleries ? 'galleries' : 'production'
  await buildPages({ mode, logLevel: 'warn', build: { outDir: folder, emptyOutDir: false } })
  await buildMain(folder)
}

const { values } = parseArgs({
  options: {
    out: { type: 'string', default: 'dist' },
    'main-only': { type: 'boolean', default: false },
    // With the sheets that show the interface kit.
    galleries: { type: 'boolean', default: false },
    // Only after a change, and the earlier build will do while it is in use.
    'for-start': { type: 'boolean', default: false },
  },
})
const { out } = values

if (values['main-only']) await buildMain(out)
else if (!values['for-start'] || !isCurrent(out)) {
  const isBuilt = (await renew(out, () => build(out, values.galleries))) || isCurrent(out)
  if (!isBuilt) {
    console.log(`\n▸ Pellmora is running from ${out}. What has changed is built once it has been closed.`)
    if (!values['for-start']) process.exitCode = 1
  }
}
