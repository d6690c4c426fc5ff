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

const folder = 'shots'
const themes = ['dark', 'light'] as const
type Theme = (typeof themes)[number]
/** Long enough for fonts, lists and the last transition. */
const SETTLE_MS = 500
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
const settle = () => new Promise((resolve) => setTimeout(resolve, SETTLE_MS))

/** The pages' clock starts at the scene's moment and runs on from there. Text, since the page lacks the compiler's helpers. */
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
}`

/** Everything that a scene may have left in the page's storage. */
const sceneKeys = [
  'app-settings',
  'task_window_prefs_v2',
  ...new Set(sceneGroups.flat().flatMap(({ storage = {} }) => Object.keys(storage))),
]

/** Opens a scene's route as a fresh page, so that it sees nothing of what the one before left open. */
async function open(page: Page, theme: Theme, { route, storage = {}, at = moment }: Scene): Promise<void> {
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
      theme,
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
  await settle()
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

async function shoot(app: RunningApp, theme: Theme, scene: Scene): Promise<void> {
  const [width, height] = scene.size ?? [1280, 800]
  const name = scene.window ? scene.name : `${scene.name}-${theme}`
  let { page } = app
  await attempt(name, async () => {
    await page.setViewport({ width, height })
    await page.mouse.move(width - 1, height - 1)
    await open(page, theme, scene)
    if (scene.window) page = await openSmallWindow(app, scene.window)
    await scene.steps?.(page)
    await settle()
    await page.screenshot({ path: `${folder}/${name}.png` })
    console.log(`  ${name}`)
    for (const { id, nodes } of await seriousFindings(page)) {
      console.error(`  ${name}: ${id}\n    ${nodes.slice(0, 3).join('\n    ')}`)
      process.exitCode = 1
    }
  })
  await attempt(name, async () => {
    await scene.after?.(page)
    if (scene.window === 'mini') await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(false))
  })
}

/** Everything that the screens are made of, each sheet as long as it is. */
const sheets = ['gallery', 'drawings'] as const

async function shootSheet(app: RunningApp, theme: Theme, sheet: (typeof sheets)[number]): Promise<void> {
  await app.page.setViewport({ width: 1280, height: 800 })
  // The window lets no page lead it elsewhere, but it reloads what its address says.
  await app.page.evaluate((view) => history.replaceState(null, '', `?view=${view}`), sheet)
  await app.page.reload()
  await settle()
  await app.page.evaluate((next) => (document.documentElement.dataset.theme = next), theme)
  await settle()
  await app.page.screenshot({ path: `${folder}/${sheet}-${theme}.png`, fullPage: true })
  console.log(`  ${sheet}-${theme}`)
}

type Sitting = {
  readonly theme: Theme
  readonly kind: Scene['data']
  readonly scenes: readonly Scene[]
  readonly sheets: readonly (typeof sheets)[number][]
}

/** One application on data of its own, photographed scene by scene. */
async function sit({ theme, kind, scenes, sheets: chosenSheets }: Sitting): Promise<void> {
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
    for (const scene of scenes) await shoot(app, theme, scene)
    for (const sheet of chosenSheets) await shootSheet(app, theme, sheet)
  } finally {
    await app.close()
    removeFolder(userData)
  }
}

function sittings(): readonly Sitting[] {
  const ofScenes = sceneGroups.flatMap((group) =>
    (Object.keys(data) as Scene['data'][]).flatMap((kind) =>
      themes.map((theme) => ({
        theme,
        kind,
        scenes: group.filter(
          (scene) => scene.data === kind && isWanted(scene.name) && (!scene.window || theme === 'dark'),
        ),
        sheets: [],
      })),
    ),
  )
  const ofSheets = themes.map((theme): Sitting => ({
    theme,
    kind: 'empty',
    scenes: [],
    sheets: sheets.filter(isWanted),
  }))
  return [...ofScenes, ...ofSheets].filter((sitting) => sitting.scenes.length + sitting.sheets.length > 0)
}

await step('Building', ['scripts/build.mjs', '--out', 'dist-shots'])
process.env.PELLMORA_BUILD = 'dist-shots'
mkdirSync(folder, { recursive: true })
console.log('\n▸ Photographing')

const waiting = [...sittings()]
/** An application and its browser keep two processors busy. */
const sideBySide = Math.max(2, Math.floor(availableParallelism() / 2))
await Promise.all(
  Array.from({ length: sideBySide }, async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const sitting = next
      await attempt(`${sitting.kind}-${sitting.theme}`, () => sit(sitting))
    }
  }),
)
