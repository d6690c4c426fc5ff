import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'
import { seriousFindings } from './seriousFindings.ts'

let app: RunningApp
const heading = () => app.page.$eval('main h1', (element) => element.textContent)
const button = (name: string) => app.page.locator(`::-p-aria([name='${name}'][role="button"])`).click()

beforeAll(async () => {
  app = await launchApp()
  await app.page.evaluate(() => void (location.hash = '#/profile'))
  await app.page.waitForSelector('main h1')
})
afterAll(() => app?.close())

test('a day of the year opens by keyboard', async () => {
  const { page } = app
  await page.locator('::-p-aria([name="Day to open"][role="slider"])').wait()
  await page.focus('input[type="range"]')
  for (const key of ['ArrowLeft', 'ArrowLeft', 'Enter'] as const) await page.keyboard.press(key)
  const now = new Date()
  const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 2)
  const title = `${day.toLocaleDateString('en', { month: 'long' })} ${day.getDate()}`
  await expect.poll(heading).toContain(title)
  await page.evaluate(() => void (location.hash = '#/profile'))
  await page.waitForSelector('main ::-p-text(Your year)')
})

test('a profile shows what is typed at once, and keeps only what was saved', async () => {
  const { page } = app
  expect(await heading()).toBe('Tell Pellmora who you are')
  await button('Edit profile')
  await page.waitForSelector('#edit-profile input:focus')
  await page.keyboard.type('  Ada ')
  await expect.poll(heading).toBe('Ada')
  expect(await seriousFindings(page)).toEqual([])
  await page.keyboard.press('Escape')
  await button('Discard')
  await expect.poll(heading).toBe('Tell Pellmora who you are')

  await button('Write your why')
  await page.waitForSelector('#edit-profile input:focus')
  const values = '[placeholder^="Curiosity"]'
  await page.locator(values).click()
  await page.keyboard.type('Curiosity')
  await page.keyboard.press('Escape')
  await button('Keep editing')
  await button('Remove Curiosity')
  await page.keyboard.press('Escape')

  await button('Write your why')
  await page.waitForSelector('#edit-profile input:focus')
  await page.keyboard.type('Ada ')
  await page.locator(values).click()
  for (const value of ['Craft', 'Craft', 'Kindness']) {
    await page.keyboard.type(value)
    await page.keyboard.press('Enter')
  }
  await page.keyboard.type('Patience')
  await button('Save profile')
  await page.waitForSelector('::-p-text(Profile saved)')
  await page.reload()
  await page.waitForSelector('main ::-p-text(Patience)')
  expect(await heading()).toBe('Ada')
  const read = () => window.AppBridge!.dbQuery(`SELECT value FROM app_meta WHERE key = 'state:user-profile'`)
  // The copy that follows the person to other PCs is written a moment later.
  const stored = async () => ((await page.evaluate(read)) as { value: string }[])[0]?.value ?? ''
  await expect.poll(stored).toContain('"name":"Ada"')
  expect(await stored()).toContain('["Craft","Kindness","Patience"]')
})
