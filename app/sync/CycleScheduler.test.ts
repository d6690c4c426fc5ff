import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createScheduler } from './CycleScheduler.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A scheduler whose cycles are noted with the second in which they began. */
function setUp() {
  const begun: number[] = []
  const pc = { online: true, visible: true, fails: false, cycleMs: 0 }
  const from = Date.now()
  const scheduler = createScheduler({
    run: async () => {
      begun.push((Date.now() - from) / 1000)
      if (pc.cycleMs) await new Promise((done) => setTimeout(done, pc.cycleMs))
      if (pc.fails) throw new Error('down')
      return { ok: true }
    },
    isOnline: () => pc.online,
    isVisible: () => pc.visible,
  })
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
  return { scheduler, begun, pc, pass }
}

test('cycles follow each other quickly while somebody looks, slowly otherwise', async () => {
  const { scheduler, begun, pc, pass } = setUp()
  scheduler.start()
  scheduler.start()
  await pass(61)
  pc.visible = false
  await pass(60)
  pc.visible = true
  await pass(300)
  expect(begun).toEqual([0.3, 60.3, 120.3, 420.3])
  scheduler.stop()
  scheduler.now()
  await pass(1000)
  expect(begun).toHaveLength(4)
})

test('a cycle follows the last of many writes, and endless writing does not put it off for ever', async () => {
  const { scheduler, begun, pass } = setUp()
  scheduler.start()
  await pass(1)
  for (let second = 0; second < 10; second++) {
    scheduler.nudge()
    await pass(1)
  }
  await pass(5)
  expect(begun).toEqual([0.3, 12])
  for (let second = 0; second < 70; second++) {
    scheduler.nudge()
    await pass(1)
  }
  expect(begun).toEqual([0.3, 12, 76])
})

test('failures wait longer and longer; only a wish or the network shortens the wait', async () => {
  const { scheduler, begun, pc, pass } = setUp()
  pc.fails = true
  scheduler.start()
  await pass(36)
  scheduler.nudge()
  await pass(1)
  expect(begun).toEqual([0.3, 5.3, 15.3, 35.3])
  scheduler.now()
  await pass(1)
  expect(begun.slice(4)).toEqual([37])
  pc.online = false
  await pass(8)
  pc.online = true
  await pass(15)
  expect(begun.slice(5)).toEqual([42, 52, 60.5])
})

test('a wish during a cycle brings one more after it, unless it failed', async () => {
  const { scheduler, begun, pc, pass } = setUp()
  pc.cycleMs = 4000
  scheduler.start()
  await pass(1)
  scheduler.nudge()
  scheduler.now()
  await pass(6)
  expect(begun).toEqual([0.3, 6.3])
  pc.fails = true
  scheduler.now()
  await pass(8)
  expect(begun).toHaveLength(2)
  await pass(1)
  expect(begun).toEqual([0.3, 6.3, 15.3])
})
