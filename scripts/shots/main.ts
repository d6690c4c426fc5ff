/**
 * Photographs every screen in both themes, from a throw-away data folder with believable data:
 * npm run shots [-- words that a picture's name must contain]
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { launchApp, type RunningApp } from '../../tests/browser/launchApp.ts'
import { believableWeek } from '../sample/believableWeek.ts'
import { fillStore, oldFriend, type SampleRows } from '../sample/fillStore.ts'
import { heavyUse } from '../sample/heavyUse.ts'
import { step } from '../steps.ts'
import { scenes, type Scene } from './scenes.ts'

const folder = 'shots'
const themes = ['dark', 'light'] as const
/** An ordinary Wednesday morning, so that two runs can be laid side by side. */
const moment = new Date(2026, 2, 11, 10, 40)
/** Long enough for fonts, lists and the last transition. */
const SETTLE_MS = 500

const data: Readonly<Record<Scene['data'], (now: Date) => SampleRows>> = {
  week: believableWeek,
  heavy: heavyUse,
  empty: () => ({ app_meta: [oldFriend] }),
}

const wanted = process.argv.slice(2)
const isWanted = (name: string) => wanted.length === 0 || wanted.some((word) => name.includes(word))
const settle = () => new Promise((resolve) => setTimeout(resolve, SETTLE_MS))

/** The pages' clock starts at the given moment and runs on from there. Text, since the page lacks the compiler's helpers. */
const clockFrom = (start: Date) => `{
  const RealDate = Date
  const shift = ${start.getTime()} - RealDate.now()
  window.Date = class Date extends RealDate {
    constructor(...given) {
      given.length === 0 ? super(RealDate.now() + shift) : super(...given)
    }
    static now() {
      return RealDate.now() + shift
    }
  }
}`

async function shoot(page: Page, name: string): Promise<void> {
  await settle()
  await page.screenshot({ path: `${folder}/${name}.png` })
  console.log(`  ${name}`)
}

/** Opens a route as a fresh page, so that no scene sees what the one before left open. */
async function open(page: Page, theme: string, route: string): Promise<void> {
  await page.evaluate(
    (nextTheme, hash) => {
      localStorage.setItem('theme', nextTheme)
      localStorage.removeItem('app-settings')
      localStorage.removeItem('task_window_prefs_v2')
      sessionStorage.clear()
      // Without an event, or the screen that is open now would use up the route's query.
      history.replaceState(null, '', hash)
    },
    theme,
    `#/${route}`,
  )
  await page.reload()
  await page.waitForFunction(() => (document.getElementById('root')?.childElementCount ?? 0) > 0)
  await settle()
}

async function shootScenes(app: RunningApp, chosen: readonly Scene[]): Promise<void> {
  for (const theme of themes)
    for (const scene of chosen) {
      const [width, height] = scene.size ?? [1280, 800]
      await app.page.setViewport({ width, height })
      await open(app.page, theme, scene.route)
      try {
        await scene.steps?.(app.page)
      } catch (error) {
        console.error(`  ${scene.name}: ${String(error)}`)
        process.exitCode = 1
      }
      await shoot(app.page, `${scene.name}-${theme}`)
    }
}

/** The two small windows, which follow no theme, and the sheet of all icons and controls. */
async function shootWindows(app: RunningApp): Promise<void> {
  if (isWanted('capture')) {
    await app.page.evaluate(() => window.AppBridge!.invoke('test-show-capture'))
    const capture = await app.windowPage('capture')
    await capture.waitForSelector('textarea')
    await shoot(capture, 'capture')
  }
  if (isWanted('mini')) {
    await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(true))
    await shoot(await app.windowPage('mini'), 'mini')
    await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(false))
  }
  if (!isWanted('gallery')) return
  await app.page.setViewport({ width: 1280, height: 800 })
  await app.page.evaluate(() => location.assign(`${location.pathname}?view=gallery`))
  for (const theme of themes) {
    await settle()
    await app.page.evaluate((next) => (document.documentElement.dataset.theme = next), theme)
    await settle()
    await app.page.screenshot({ path: `${folder}/gallery-${theme}.png`, fullPage: true })
    console.log(`  gallery-${theme}`)
  }
}

await step('Building', ['scripts/build.mjs', '--out', 'dist-shots'])
process.env.PELLMORA_BUILD = 'dist-shots'
mkdirSync(folder, { recursive: true })
console.log('\n▸ Photographing')

for (const kind of ['week', 'empty', 'heavy'] as const) {
  const chosen = scenes.filter((scene) => scene.data === kind && isWanted(scene.name))
  const withWindows = kind === 'week' && ['capture', 'mini', 'gallery'].some(isWanted)
  if (chosen.length === 0 && !withWindows) continue
  const userData = mkdtempSync(join(tmpdir(), 'pellmora-shots-'))
  await fillStore(userData, data[kind](moment))
  const app = await launchApp({ userData, screen: '1920x1080' })
  try {
    await app.page.evaluateOnNewDocument(clockFrom(moment))
    await shootScenes(app, chosen)
    if (withWindows) await shootWindows(app)
  } finally {
    await app.close()
    rmSync(userData, { recursive: true, force: true })
  }
}
