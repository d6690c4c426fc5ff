/*
 * Pictures the room and the garden, which are drawn on a canvas, at several hours, sizes and
 * amounts of data. Two builders fill in the route, the storage and the wait for the drawing, so a
 * scene's own steps begin only after the canvas stands. An hour given as `at` becomes the time at
 * which the page's clock starts.
 */
import { clickFirst, clickText, inOrder, press, type Scene, type Step } from './scene.ts'

/** The camera's hint would cover the window. */
const looked = {
  game_coach_garden: '1',
  'game_coach_camera:Your cozy room': '1',
  'game_coach_camera:Your cozy garden': '1',
}

/** A first frame without a graphics chip takes seconds; the page is idle again once it stands. */
const drawn: Step = async (page) => {
  // Twice the patience that main.ts sets for the page's other waits.
  await page.waitForSelector('main canvas', { timeout: 40_000 })
  // One idle moment could come before the first frame has begun, so three are awaited in turn.
  for (let frame = 0; frame < 3; frame += 1)
    await page.evaluate(() => new Promise((resolve) => requestIdleCallback(() => resolve(null))))
  await new Promise((resolve) => setTimeout(resolve, 1500))
}

/**
 * Months count from zero, so 2 is March. The hour is local time: at(18) is six in the evening.
 */
const at = (hour: number) => new Date(2026, 2, 11, hour, 0)

/**
 * `steps` and `storage` are taken out of the rest, so that they add to the defaults instead of
 * replacing them. A scene's storage is spread last, which lets 'first-visit' override a value from
 * `looked`.
 */
const room = (name: string, { steps, storage, ...rest }: Partial<Scene> = {}): Scene => ({
  name: `room-${name}`,
  data: 'week',
  route: 'momentum/room',
  storage: { game_camera_room: '', ...looked, ...storage },
  steps: steps ? inOrder(drawn, steps) : drawn,
  ...rest,
})

/**
 * The statement is handed over as an argument, because the page can't see `sql`.
 */
const run =
  (sql: string): Step =>
  (page) =>
    page.evaluate((text) => void window.AppBridge!.dbQuery(text), sql)

const placeChair = clickFirst('aside li button')

/**
 * 'two-rooms' waits for the drawing again after its insert, and removes its row by the same id,
 * since later scenes use the same database.
 */
export const roomScenes: readonly Scene[] = [
  room('morning', { at: at(8) }),
  room('noon', { at: at(13) }),
  room('dusk', { at: at(18) }),
  room('night', { at: at(23) }),
  room('first-morning', { data: 'empty', at: at(8) }),
  room('first-night', { data: 'empty', at: at(22) }),
  room('first-visit', { data: 'empty', storage: { 'game_coach_camera:Your cozy room': '' } }),
  room('shop', { steps: clickText('Shop', '[role=tab]') }),
  room('small', { size: [1000, 700], steps: placeChair }),
  room('narrow', { size: [900, 700], steps: placeChair }),
  room('placing', { steps: placeChair }),
  room('placing-badly', { steps: inOrder(placeChair, press('ArrowUp', 'ArrowUp')) }),
  room('two-rooms', {
    steps: inOrder(
      run(
        "INSERT INTO room_items (id, item_id, created_at) VALUES ('second', 'room-second', '2026-03-01T09:00:00.000Z')",
      ),
      drawn,
    ),
    after: run("DELETE FROM room_items WHERE id = 'second'"),
  }),
]

const garden = (name: string, { steps, storage, ...rest }: Partial<Scene> = {}): Scene => ({
  name: `garden-${name}`,
  data: 'week',
  route: 'momentum/garden',
  storage: { game_camera_garden: '', ...looked, ...storage },
  steps: steps ? inOrder(drawn, steps) : drawn,
  ...rest,
})
/**
 * Limited to tabs, so the same word elsewhere on the page isn't clicked.
 */
const tab = (name: string) => clickText(name, '[role=tab]')

export const plotScenes: readonly Scene[] = [
  garden('morning', { at: at(8) }),
  garden('noon', { at: at(13) }),
  garden('dusk', { at: at(18) }),
  garden('night', { at: at(23) }),
  garden('first', { data: 'empty' }),
  garden('first-night', { data: 'empty', at: at(22) }),
  garden('first-visit', { data: 'empty', storage: { game_coach_garden: '' } }),
  garden('large', { data: 'heavy', at: at(13) }),
  garden('small', { size: [1000, 700] }),
  garden('narrow', { size: [900, 700] }),
  garden('shop', { steps: tab('Shop') }),
  garden('almanac', { steps: tab('Almanac') }),
  garden('basket', { steps: tab('Basket') }),
]
