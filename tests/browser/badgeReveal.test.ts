import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp
beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())

const rows = (sql: string, ...values: readonly string[]) =>
  app.page.evaluate((text, bound) => window.AppBridge!.dbQuery(text, bound), sql, values)

test('a first task brings a badge, which comes out of its crate once', async () => {
  const { page } = app
  await rows(
    `INSERT INTO task_completions (id, task_id, title, completed_at) VALUES ('done', 'task', 'Call the printer', ?)`,
    // Long enough ago to be no streak and no other badge.
    new Date(2025, 2, 11, 12).toISOString(),
  )
  const firstStep = () => rows(`SELECT seen FROM reward_badges WHERE badge_id = 'first-step'`)
  await expect.poll(firstStep).toEqual([{ seen: 0 }])

  await page.evaluate(() => (location.hash = '#/momentum'))
  await page.waitForSelector('[role=dialog][aria-label="Since last time"]')
  // Just when somebody presses "Open", it opens by itself.
  await page.evaluate(async () => {
    const button = () => document.querySelector('[role=dialog] footer button:last-child')!
    while (button().textContent === 'Open') await new Promise(requestAnimationFrame)
    const press = { bubbles: true, cancelable: true, detail: 1 }
    button().dispatchEvent(new PointerEvent('pointerdown', press))
    button().dispatchEvent(new MouseEvent('click', press))
  })
  // A toast may say the same.
  await page.waitForSelector('[role=dialog] ::-p-text(Badge unlocked: First Step)')
  expect(await firstStep()).toEqual([{ seen: 0 }])
  // Its button is whole in a low window, too.
  await page.setViewport({ width: 911, height: 512 })
  const done = await page.waitForSelector('[role=dialog] footer button')
  expect(await done!.isIntersectingViewport({ threshold: 1 })).toBe(true)
  await page.keyboard.press('Enter')
  await expect.poll(firstStep).toEqual([{ seen: 1 }])
  await page.waitForSelector('[role=dialog]', { hidden: true })

  await page.reload()
  await page.waitForSelector('[aria-label^="First Step, Common, collected."]')
  expect(await page.$('[role=dialog]')).toBeNull()
})
