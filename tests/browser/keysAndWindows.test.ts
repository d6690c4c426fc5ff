import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { openDesktop } from './desktop.ts'
import { eventually } from './eventually.ts'
import { builtMain } from './launchApp.ts'
import { record, turn } from './settingRows.ts'
import {
  app,
  begin,
  change,
  desktop,
  display,
  end,
  focusSession,
  folder,
  look,
  music,
  open,
  ownMusic,
  page,
  query,
  route,
  sidebar,
  start,
} from './witnessedApp.ts'

beforeAll(start)
afterAll(end)

describe('the keys', () => {
  const press = (keys: string) => desktop.press(keys)
  const mode = () => look(() => localStorage.getItem('focus_mode'))

  it('every in-app shortcut does what its row says', async () => {
    await begin(ownMusic)
    const keys: readonly (readonly [keys: string, sees: () => Promise<unknown>, after: unknown])[] = [
      ['Alt+D', route, '#/'],
      ['Alt+T', route, '#/tasks'],
      ['Alt+G', route, '#/goals'],
      ['Alt+H', route, '#/habits'],
      ['Alt+N', route, '#/notes'],
      ['Alt+C', route, '#/calendar'],
      ['Alt+J', route, '#/diary'],
      ['Alt+W', route, '#/wellness'],
      ['Alt+U', route, '#/profile'],
      ['Alt+S', route, '#/settings'],
      ['Ctrl+B', sidebar, 'wide'],
      // Last, because its checklist is a dialog, which holds the other keys back.
      ['Ctrl+Enter', route, '#/focus'],
    ]
    for (const [combination, sees, after] of keys) {
      expect([combination, await sees()]).not.toEqual([combination, after])
      await press(combination)
      await eventually(async () => expect([combination, await sees()]).toEqual([combination, after]))
    }
    await focusSession()
    await eventually(async () => expect(await music()).toBe(60))
    await press('Ctrl+M')
    await eventually(async () => expect(await music()).toBe('silence'))
    await press('Ctrl+P')
    await eventually(async () => expect(await mode()).toBe('paused'))
    await press('Ctrl+Escape')
    await eventually(async () => expect(await mode()).toBe('setup'))
  })

  it('a changed shortcut takes the place of the old one', async () => {
    await begin({})
    await change('shortcuts', record('Alt', 'q'))
    await open('/tasks')
    await page.waitForSelector('[aria-label="Quick add a task"]')
    await press('Ctrl+B')
    await press('Alt+C')
    await eventually(async () => expect(await route()).toBe('#/calendar'))
    expect(await sidebar()).toBe('rail')
    await press('Alt+Q')
    await eventually(async () => expect(await sidebar()).toBe('wide'))
  })
})

it('the browser finds a word inside a long text', async () => {
  await begin({})
  const body = `${'<p>Nothing here.</p>'.repeat(200)}<p>The quince is ripe.</p>`
  await query(`INSERT INTO notes (id, title, content, created_at) VALUES ('long', 'Long', ?, '2026-01-01')`, [
    body,
  ])
  await open('/notes?note=long')
  await page.waitForSelector('.ProseMirror ::-p-text(The quince is ripe.)')
  // The browser's own field has the keyboard once the page has lost it.
  const hasKeyboard = () => look(() => document.hasFocus())
  await desktop.press('Ctrl+F')
  await eventually(async () => expect(await hasKeyboard()).toBe(false))
  for (const key of 'QUINCE') await desktop.press(key)
  const top = () => page.$eval('.ProseMirror > :last-child', (line) => line.getBoundingClientRect().top)
  await eventually(async () => expect(await top()).toBeLessThan(await look(() => innerHeight)))
  await desktop.press('Escape')
  await eventually(async () => expect(await hasKeyboard()).toBe(true))
})

/** Another window's page once the window is on the screen: one that is still being made may never answer. */
async function openedPage(view: 'mini' | 'capture', title: string) {
  await eventually(async () => expect(await desktop.windows()).toHaveProperty([title]))
  return app.windowPage(view)
}

it('spelling marks appear in the capture box as soon as they are asked for', async () => {
  await begin({})
  await page.evaluate(() => window.AppBridge!.invoke('test-show-capture'))
  const capture = await openedPage('capture', 'Pellmora capture')
  const marksSpelling = () => capture.$eval('textarea', (field) => field.spellcheck)
  await eventually(async () => expect(await marksSpelling()).toBe(false))
  await change('spellcheck', turn)
  await eventually(async () => expect(await marksSpelling()).toBe(true))
})

it('focus lines leave the mini timer when they are switched off', async () => {
  await begin({})
  await focusSession()
  await page.evaluate(() => window.AppBridge!.toggleMiniMode(true))
  const mini = await openedPage('mini', 'Pellmora Timer')
  const line = async () => (await mini.$('main > p[aria-live="off"]')) !== null
  await eventually(async () => expect(await line()).toBe(true))
  await change('focus-lines', turn)
  await eventually(async () => expect(await line()).toBe(false))
  await page.evaluate(() => window.AppBridge!.toggleMiniMode(false))
  await eventually(async () => expect(await route()).toBe('#/focus'))
})

it('the changed capture hotkey opens the box from anywhere after a restart', async () => {
  await begin({})
  await change('capture-key', record('Control', 'y'))
  await eventually(async () =>
    expect(await look(() => localStorage.getItem('app-settings'))).toContain('CommandOrControl+Y'),
  )
  await app.close()
  // Simulation takes no keys from the desktop.
  const real = spawn(process.execPath, [builtMain()], {
    env: { ...process.env, PELLMORA_TEST: '', PELLMORA_USER_DATA: folder, DISPLAY: display.name },
    stdio: 'ignore',
  })
  const ended = once(real, 'exit')
  const screen = await openDesktop(display.name)
  try {
    const titles = async () => Object.keys(await screen.windows())
    await expect.poll(titles).toContain('Pellmora')
    // The key is nobody's until the application has taken it, which shows nowhere.
    await eventually(async () => {
      await screen.press('Ctrl+Y')
      expect((await titles()).length).toBeGreaterThan(1)
    })
    await eventually(async () => expect(await titles()).toContain('Pellmora capture'))
  } finally {
    screen.close()
    real.kill('SIGTERM')
    await ended
  }
})
