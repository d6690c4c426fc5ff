/**
 * Photographs every screen in both themes, from throw-away data folders with believable data, and names what would
 * keep somebody from using it:
 * npm run shots [-- words that a picture's name must contain]
 */
import { mkdirSync, mkdtempSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { launchApp, removeFolder, type RunningApp } from '../../tests/browser/launchApp.ts'
import { seriousFindings } from '../../tests/browser/seriousFindings.ts'
import { believableWeek } from '../sample/believableWeek.ts'
import { fillStore, greeted, type SampleRows } from '../sample/fillStore.ts'
import { heavyUse } from '../sample/heavyUse.ts'
import { step } from '../steps.ts'
import { moment, type Scene } from './scene.ts'
import { sceneGroups } from './scenes.ts'
import { settle } from './settle.ts'

const folder = 'shots'
const themes = ['dark', 'light'] as const
type Theme = (typeof themes)[number]
/** Several applications share the machine. */
const PATIENCE_MS = 20_000

const data: Readonly<Record<Scene['data'], (now: Date) => SampleRows>> = {
  week: believableWeek,
  heavy: heavyUse,
  empty: (now) => ({ app_meta: [greeted(now)] }),
  newcomer: () => ({}),
}

const wanted = process.argv.slice(2)
const isWanted = (name: string) => wanted.length === 0 || wanted.some((word) => name.includes(word))

/**
 * The pages' clock starts at the scene's moment and runs on from there, and what leaves by itself stays for the pictures
 * of both themes. Text, since the page lacks the compiler's helpers.
 */
const clockKey = 'shot-moment'
const sceneClock = `{
  const RealDate = Date
  const shift = Number(sessionStorage.getItem('${clockKey}') ?? ${moment.getTime()}) - RealDate.now()
  window.Date = class Date extends RealDate {
    constructor(...given) {
      given.length === 0 ? super(RealDate.now() + shift) : super(...given)
    }
    static now() {
      return RealDate.now() + shift
    }
  }
  const start = window.setTimeout
  window.setTimeout = (run, ms, ...rest) => start(run, ms >= 2000 ? ms * 10 : ms, ...rest)
}`

/** Everything that a scene may have left in the page's storage. */
const sceneKeys = [
  'app-settings',
  'task_window_prefs_v2',
  ...new Set(sceneGroups.flat().flatMap(({ storage = {} }) => Object.keys(storage))),
]

/** Opens a scene's route as a fresh page, so that it sees nothing of what the one before left open. */
async function open(page: Page, { route, storage = {}, at = moment }: Scene): Promise<void> {
  await page.evaluate(
    (keys, values, hash, clock) => {
      for (const key of keys) localStorage.removeItem(key)
      for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value)
      sessionStorage.clear()
      sessionStorage.setItem(clock.key, clock.time)
      // Without an event, or the screen that is open now would use up the route's query.
      history.replaceState(null, '', hash)
    },
    sceneKeys,
    {
      theme: themes[0],
      ...Object.fromEntries(
        Object.entries(storage).map(([key, value]) => [
          key,
          typeof value === 'string' ? value : JSON.stringify(value),
        ]),
      ),
    },
    `#/${route}`,
    { key: clockKey, time: String(at.getTime()) },
  )
  await page.reload()
  await page.waitForFunction(() => (document.getElementById('root')?.childElementCount ?? 0) > 0)
  // With a blurred dialog open, each blink of the caret has the processor draw the whole window again.
  await page.addStyleTag({ content: '* { caret-animation: manual }' })
  await settle(page)
}

/** As if another window had chosen the theme. */
async function changeTheme(page: Page, theme: Theme): Promise<void> {
  await page.evaluate((next) => {
    localStorage.setItem('theme', next)
    window.dispatchEvent(new StorageEvent('storage', { key: 'theme' }))
  }, theme)
  await page.waitForSelector(`[data-theme=${theme}]`)
  await settle(page, 8)
}

async function openSmallWindow(app: RunningApp, view: 'capture' | 'mini'): Promise<Page> {
  if (view === 'mini') await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(true))
  else await app.page.evaluate(() => window.AppBridge!.invoke('test-show-capture'))
  return app.windowPage(view)
}

/** What goes wrong with one picture is said, and costs no other one. */
async function attempt(name: string, work: () => Promise<unknown>): Promise<void> {
  try {
    await work()
  } catch (error) {
    console.error(`  ${name}: ${String(error)}`)
    process.exitCode = 1
  }
}

async function picture(page: Page, name: string, fullPage = false): Promise<void> {
  await page.screenshot({
    path: `${folder}/${name}.png`,
    fullPage,
    captureBeyondViewport: fullPage,
    optimizeForSpeed: true,
  })
  console.log(`  ${name}`)
}

async function check(page: Page, name: string, onlyColours = false): Promise<void> {
  for (const { id, nodes } of await seriousFindings(page, onlyColours)) {
    console.error(`  ${name}: ${id}\n    ${nodes.slice(0, 3).join('\n    ')}`)
    process.exitCode = 1
  }
}

async function shoot(app: RunningApp, scene: Scene): Promise<void> {
  const [width, height] = scene.size ?? [1280, 800]
  const { name } = scene
  let { page } = app
  await attempt(name, async () => {
    await page.setViewport({ width, height })
    await page.mouse.move(width - 1, height - 1)
    await open(page, scene)
    if (scene.window) page = await openSmallWindow(app, scene.window)
    await scene.steps?.(page)
    await settle(page)
    if (scene.window) {
      await picture(page, name)
      await check(page, name)
      return
    }
    await picture(page, `${name}-dark`)
    await changeTheme(page, 'light')
    await picture(page, `${name}-light`)
    await check(page, `${name}-light`)
    // The themes differ in nothing but colours.
    await changeTheme(page, 'dark')
    await check(page, `${name}-dark`, true)
  })
  await attempt(name, async () => {
    await scene.after?.(page)
    if (scene.window === 'mini') await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(false))
  })
}

/** Everything that the screens are made of, each sheet as long as it is. */
const sheets = ['gallery', 'drawings'] as const

async function shootSheet(app: RunningApp, sheet: (typeof sheets)[number]): Promise<void> {
  await app.page.setViewport({ width: 1280, height: 800 })
  // The window lets no page lead it elsewhere, but it reloads what its address says.
  await app.page.evaluate((view) => history.replaceState(null, '', `?view=${view}`), sheet)
  await app.page.reload()
  for (const theme of themes) {
    await app.page.evaluate((next) => (document.documentElement.dataset.theme = next), theme)
    await settle(app.page)
    await picture(app.page, `${sheet}-${theme}`, true)
  }
}

type Sitting = {
  readonly kind: Scene['data']
  readonly scenes: readonly Scene[]
  readonly sheets: readonly (typeof sheets)[number][]
}

/** One application on data of its own, photographed scene by scene. */
async function sit({ kind, scenes, sheets: chosenSheets }: Sitting): Promise<void> {
  const userData = mkdtempSync(join(tmpdir(), 'pellmora-shots-'))
  await fillStore(userData, data[kind](moment))
  const app = await launchApp({
    userData,
    screen: '1920x1080',
    newcomer: kind === 'newcomer',
    env: { PELLMORA_FAKE_AUTH: '1', PELLMORA_FAKE_SOCIAL: '1' },
  })
  try {
    app.page.setDefaultTimeout(PATIENCE_MS)
    await app.page.evaluateOnNewDocument(sceneClock)
    for (const scene of scenes) await shoot(app, scene)
    for (const sheet of chosenSheets) await shootSheet(app, sheet)
  } finally {
    await app.close()
    removeFolder(userData)
  }
}

function sittings(): readonly Sitting[] {
  const ofScenes = sceneGroups.flatMap((group) =>
    (Object.keys(data) as Scene['data'][]).map((kind) => ({
      kind,
      scenes: group.filter((scene) => scene.data === kind && isWanted(scene.name)),
      sheets: [],
    })),
  )
  const ofSheets: Sitting = { kind: 'empty', scenes: [], sheets: sheets.filter(isWanted) }
  return [...ofScenes, ofSheets].filter((sitting) => sitting.scenes.length + sitting.sheets.length > 0)
}

await step('Building', ['scripts/build.mjs', '--out', 'dist-shots', '--galleries'])
process.env.PELLMORA_BUILD = 'dist-shots'
mkdirSync(folder, { recursive: true })
console.log('\n▸ Photographing')

/** Those that take longest come first. */
const waiting = sittings().toSorted((one, other) => other.scenes.length - one.scenes.length)
/** An application and its browser keep two processors busy. */
const sideBySide = Math.max(2, Math.floor(availableParallelism() / 2))
await Promise.all(
  Array.from({ length: sideBySide }, async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const sitting = next
      await attempt(sitting.kind, () => sit(sitting))
    }
  }),
)
