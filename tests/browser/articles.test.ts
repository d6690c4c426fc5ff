import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp

beforeAll(async () => {
  app = await launchApp()
  // Ten times as fast as a person would listen; what was played is written down.
  await app.page.evaluate(() => {
    const heard: string[] = []
    const play = HTMLMediaElement.prototype.play
    HTMLMediaElement.prototype.play = function () {
      heard.push(this.src.split('/').pop()!)
      this.playbackRate = 10
      return play.call(this)
    }
    Object.assign(window, { heard })
    location.hash = '#/wellness?articleId=11'
  })
})
afterAll(() => app?.close())

const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const heard = () => app.page.evaluate(() => (window as unknown as { heard: string[] }).heard)
const highlighted = () =>
  app.page.$$eval('article [data-reading]', (blocks) => blocks.map((block) => block.textContent))

test('an article is read aloud from its recordings, paused and finished, and then counts as read', async () => {
  const { page } = app
  await press('Read aloud')
  await expect.poll(async () => (await heard()).length).toBeGreaterThan(1)
  await press('Pause reading')
  const clips = await heard()
  expect(await highlighted()).toHaveLength(1)
  await new Promise((resolve) => setTimeout(resolve, 1500))
  expect(await heard()).toEqual(clips)

  await press('Resume')
  await page.waitForSelector('::-p-aria([name="Read aloud"][role="button"])')
  expect(await highlighted()).toEqual([])
  expect([...new Set(await heard())]).toEqual(Array.from({ length: 11 }, (_, block) => `11-${block}.ogg`))

  await press('Library')
  const readAt = () =>
    page.evaluate(() =>
      window.AppBridge!.dbQuery('SELECT article_id FROM article_state WHERE read_at IS NOT NULL'),
    )
  await expect.poll(readAt).toEqual([{ article_id: 11 }])
})
