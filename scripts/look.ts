/**
 * Photographs one route in the real application:
 * npx tsx scripts/look.ts tasks out.png --theme light --size 1000x700 --seed rows.sql
 */
import { readFileSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { launchApp } from '../tests/browser/launchApp.ts'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    theme: { type: 'string', default: 'dark' },
    size: { type: 'string', default: '1280x800' },
    /** A file of SQL statements, run before the picture is taken. */
    seed: { type: 'string' },
    /** A file of JavaScript, run in the page before the picture is taken. */
    run: { type: 'string' },
    wait: { type: 'string', default: '600' },
  },
})
const [route, file] = positionals
if (route === undefined || !file) {
  console.error(
    'Use: npx tsx scripts/look.ts <route> <out.png> [--theme light|dark] [--size 1280x800] [--seed file.sql]',
  )
  process.exit(2)
}

const app = await launchApp({ screen: values.size })
try {
  const { page } = app
  page.on('pageerror', (error) => console.error('page:', error))
  page.on('console', (message) => {
    if (message.type() === 'error') console.error('console:', message.text())
  })
  if (values.seed) {
    // Statements end with a semicolon at the end of a line.
    const statements = readFileSync(values.seed, 'utf8').split(/;\s*(?:\n|$)/)
    for (const sql of statements.filter((text) => text.trim()))
      await page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
  }
  const [width, height] = values.size.split('x').map(Number)
  await page.evaluate(
    (theme, hash) => {
      localStorage.setItem('theme', theme)
      location.hash = hash
    },
    values.theme,
    `#/${route.replace(/^[#/]+/, '')}`,
  )
  await page.reload()
  await page.setViewport({ width: width!, height: height! })
  if (values.run) await page.evaluate(readFileSync(values.run, 'utf8'))
  await new Promise((resolve) => setTimeout(resolve, Number(values.wait)))
  await page.screenshot({ path: file as `${string}.png` })
} finally {
  await app.close()
}
