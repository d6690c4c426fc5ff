import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'
import { watchToasts } from './toastCover.ts'

let app: RunningApp
beforeAll(async () => {
  app = await launchApp()
  await app.page.evaluate(async () => {
    const now = new Date().toISOString()
    await window.AppBridge!.dbQuery(
      "INSERT INTO reward_ledger (id, seq, day, source, source_id, coins, created_at) VALUES ('saved', 1, ?, 'quest', 'saved', 100, ?)",
      [now.slice(0, 10), now],
    )
    localStorage.setItem('game_coach_camera:Your cozy room', '1')
    location.hash = '#/momentum/room'
  })
  await app.page.reload()
  await app.page.waitForSelector('main canvas')
})
afterAll(() => app?.close())

const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const rows = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
const monstera = () => rows("SELECT placed, x, z, rot FROM room_items WHERE item_id = 'room-plant'")

/** A point of the room's floor, as shares of the scene's width and height. */
const pointAt = async (across: number, down: number) => {
  const box = (await (await app.page.$('main canvas'))!.boundingBox())!
  return [box.x + box.width * across, box.y + box.height * down] as const
}

test('furniture is bought, placed, turned, moved and put away', async () => {
  const { page } = app
  await press('Browse the shop')
  const expectClear = await watchToasts(page, '[aria-label="Placing"]')
  await press('40 coins for Potted monstera')
  await expect.poll(monstera).toEqual([{ placed: 0, x: 0, z: 0, rot: 0 }])
  expect(await rows("SELECT coins FROM reward_ledger WHERE source = 'spend'")).toEqual([{ coins: -40 }])

  // With the keys alone: it is held at the first free spot.
  await page.waitForSelector('[aria-label="Placing"]')
  await expectClear()
  for (const key of ['ArrowRight', 'ArrowDown', 'r', 'Enter'] as const) await page.keyboard.press(key)
  await expect.poll(monstera).toEqual([{ placed: 1, x: 2, z: 2, rot: 1 }])
  await page.waitForSelector('[aria-label="Potted monstera"]')
  await page.keyboard.press('r')
  await expect.poll(monstera).toEqual([{ placed: 1, x: 2, z: 2, rot: 2 }])

  // With the pointer: a drag only turns the view, a click puts the thing down.
  await press('Move')
  await page.mouse.move(...(await pointAt(0.4, 0.6)))
  await page.mouse.down()
  await page.mouse.move(...(await pointAt(0.5, 0.6)), { steps: 4 })
  await page.mouse.up()
  expect(await page.$('[aria-label="Placing"]')).not.toBeNull()
  expect(await monstera()).toEqual([{ placed: 1, x: 2, z: 2, rot: 2 }])
  await press('Reset view')
  await page.mouse.move(...(await pointAt(0.55, 0.75)), { steps: 3 })
  await page.mouse.click(...(await pointAt(0.55, 0.75)))
  await expect.poll(monstera).not.toEqual([{ placed: 1, x: 2, z: 2, rot: 2 }])

  await page.waitForSelector('[aria-label="Potted monstera"]')
  await page.keyboard.press('Delete')
  await expect.poll(monstera).toMatchObject([{ placed: 0, rot: 2 }])
  await page.select('[aria-label="Choose a thing in the room"]', 'starter-cactus')
  await press('Put away')
  await expect
    .poll(() => rows("SELECT placed FROM room_items WHERE id = 'starter-cactus'"))
    .toEqual([{ placed: 0 }])

  await press('Place Potted monstera')
  await page.waitForSelector('[aria-label="Placing"]')
  await page.keyboard.press('Escape')
  expect(await monstera()).toMatchObject([{ placed: 0 }])

  // On its way to the button the pointer takes the thing along.
  await press('Place Potted monstera')
  await page.waitForSelector('[aria-label="Placing"]')
  await page.mouse.move(...(await pointAt(0.95, 0.5)))
  await page.mouse.move(...(await pointAt(0.5, 0.8)), { steps: 10 })
  await press('Place here')
  await expect.poll(monstera).toEqual([{ placed: 1, x: 1, z: 1, rot: 0 }])
})

test('a picked flower named by the address is taken up, and the room leaves its picture behind', async () => {
  const { page } = app
  await rows(
    "INSERT INTO room_items (id, item_id, created_at) VALUES ('pick:a:1', 'vase:tulip', '2026-01-01T10:00:00.000Z')",
  )
  await page.evaluate(() => (location.hash = '#/momentum/room?place=pick%3Aa%3A1'))
  await page.waitForSelector('[aria-label="Placing"]')
  await expect.poll(() => page.evaluate(() => location.hash)).toBe('#/momentum/room')
  await press('Place here')
  await expect
    .poll(() => rows("SELECT placed FROM room_items WHERE id = 'pick:a:1'"))
    .toEqual([{ placed: 1 }])
  await page.evaluate(() => (location.hash = '#/tasks'))
  await expect
    .poll(() => page.evaluate(() => localStorage.getItem('game_snapshot_room')?.slice(0, 22)))
    .toBe('data:image/jpeg;base64')
})
