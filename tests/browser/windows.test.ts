import { setTimeout as pause } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openDesktop, type Desktop } from './desktop.ts'
import { eventually } from './eventually.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp
let desktop: Desktop

beforeAll(async () => {
  app = await launchApp()
  desktop = await openDesktop(app.display)
})
afterAll(async () => {
  desktop?.close()
  await app?.close()
})

const miniMode = (wanted: boolean) => app.page.evaluate((on) => window.AppBridge!.toggleMiniMode(on), wanted)

test('mini mode trades the main window for the floating timer, and back', async () => {
  await app.page.evaluate(() => {
    const changes: boolean[] = []
    Object.assign(window, { changes })
    window.AppBridge!.onMiniModeChanged((isMini) => changes.push(isMini))
  })
  expect(await miniMode(true)).toBe(true)
  expect(await miniMode(true)).toBe(true)
  await eventually(async () => {
    const { 'Pellmora Timer': mini, Pellmora: main } = await desktop.windows()
    expect(main).toMatchObject({ minimized: true })
    expect(mini).toMatchObject({ onTop: true, inTaskbar: false, width: 260, height: 330 })
    // 24 px from the right and bottom edges of the 1280 x 800 screen.
    expect(mini).toMatchObject({ x: 1280 - 260 - 24, y: 800 - 330 - 24 })
  })
  const mini = await app.windowPage('mini')
  await mini.evaluate(() => window.AppBridge!.toggleMiniMode(false)).catch(() => {})
  await eventually(async () => {
    const windows = await desktop.windows()
    expect(windows['Pellmora Timer']).toBeUndefined()
    expect(windows.Pellmora).toMatchObject({ minimized: false, focused: true, width: 1280 })
  })
  expect(await app.page.evaluate(() => (window as { changes?: boolean[] }).changes)).toEqual([true, false])
})

test('the capture box is shown, hidden and shown again with its page kept', async () => {
  const show = () => app.page.evaluate(() => window.AppBridge!.invoke('test-show-capture'))
  const shown = async () => (await desktop.windows())['Pellmora capture']
  await show()
  await eventually(async () =>
    expect(await shown()).toMatchObject({
      x: 350,
      y: 176,
      width: 580,
      height: 176,
      focused: true,
      onTop: true,
    }),
  )
  const capture = await app.windowPage('capture')
  await capture.evaluate(() => {
    Object.assign(window, { opened: 0 })
    window.AppBridge!.onCaptureOpen(() => Object.assign(window, { opened: 1 }))
    window.AppBridge!.closeCapture()
  })
  await eventually(async () => expect(await shown()).toBeUndefined())
  await show()
  await eventually(async () => expect(await shown()).toMatchObject({ focused: true }))
  expect(await capture.evaluate(() => (window as { opened?: number }).opened)).toBe(1)

  // Losing the focus hides it, but not in the first half second.
  await pause(700)
  await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(true))
  await eventually(async () => expect(await shown()).toBeUndefined())
  await miniMode(false)
})

test('a page cannot lead the window away, and a frame in it has no bridge', async () => {
  const address = app.page.url()
  await app.page.evaluate(() => {
    location.href = 'https://example.invalid/'
  })
  await pause(300)
  expect(app.page.url()).toBe(address)
  const seen = await app.page.evaluate(async () => {
    const frame = document.createElement('iframe')
    frame.srcdoc = '<p>Inside</p>'
    document.body.append(frame)
    await new Promise((resolve) => frame.addEventListener('load', resolve))
    return typeof (frame.contentWindow as Window & { AppBridge?: unknown }).AppBridge
  })
  expect(seen).toBe('undefined')
})

test('private tables and unknown channels are refused', async () => {
  const ask = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
  await expect(ask('SELECT * FROM sync_outbox')).rejects.toThrow(
    'That table is not available to the app screens.',
  )
  await expect(app.page.evaluate(() => window.AppBridge!.invoke('nothing-here'))).rejects.toThrow()
})
