import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp
const open = (route: string) => app.page.evaluate((hash) => void (location.hash = hash), `#/${route}`)
const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const seen = (text: string) => app.page.waitForSelector(`::-p-text(${text})`)
const stored = (key: string) => app.page.evaluate((name) => localStorage.getItem(name), key)
const view = async () =>
  JSON.parse((await stored('game_camera_garden')) ?? 'null') as { pos: number[] } | null

const openGarden = async () => {
  await open('momentum/garden')
  // The toolkit signs the canvas once it draws there.
  await app.page.waitForSelector('main canvas[data-engine]')
}
const leaveGarden = async () => {
  await open('tasks')
  await app.page.waitForSelector('main canvas', { hidden: true })
}

beforeAll(async () => {
  app = await launchApp()
  // Without the breeze a machine that has no graphics chip draws only what the tests ask for.
  await app.page.emulateMediaFeatures([{ name: 'prefers-reduced-motion', value: 'reduce' }])
  await openGarden()
})
afterAll(() => app?.close())

test("the garden's own hints come first, then the one about looking around, each only once", async () => {
  await seen('1 of 3')
  expect(await app.page.$('::-p-text(Look around)')).toBeNull()
  await press('Skip')
  await seen('Look around')
  await press('Got it')
  await app.page.waitForSelector('[aria-label="Quick tour"]', { hidden: true })
  await leaveGarden()
  await openGarden()
  expect(await app.page.$('[aria-label="Quick tour"]')).toBeNull()
})

test('keys turn the view, and it is remembered even when the page is left at once', async () => {
  await app.page.waitForSelector('[aria-label="Camera"]')
  await press('Turn left')
  await expect.poll(view).not.toBeNull()
  const before = await view()
  await app.page.keyboard.press('e')
  await leaveGarden()
  await expect.poll(view).not.toEqual(before)
})

test('the card of the garden shows the picture that was taken on leaving', async () => {
  await app.page.evaluate(() => localStorage.removeItem('game_snapshot_garden'))
  await openGarden()
  await press('Momentum')
  await app.page.waitForSelector('img[alt="Your garden, last time you visited"]')
})

test('a lost graphics chip leaves a still picture until it is back', async () => {
  await openGarden()
  await app.page.evaluate(() => {
    const context = document.querySelector<HTMLCanvasElement>('main canvas')!.getContext('webgl2')!
    const chip = context.getExtension('WEBGL_lose_context')!
    chip.loseContext()
    setTimeout(() => chip.restoreContext(), 1500)
  })
  await seen('draw the 3D view right now')
  await app.page.waitForSelector('[aria-label="Camera"]')
})

test('a running focus session covers the garden and takes the scene away', async () => {
  await open('focus')
  await press('Start focus')
  await app.page.waitForSelector('::-p-aria([name="Before you start"][role="dialog"])')
  await app.page.keyboard.press('Enter')
  await app.page.waitForSelector('::-p-aria([name="Pause"][role="button"])')
  await open('momentum/garden')
  await seen('Your garden waits while you focus.')
  expect(await app.page.$('main canvas')).toBeNull()
  await press('Back to focus')
  await expect.poll(() => app.page.evaluate(() => location.hash)).toBe('#/focus')
})
