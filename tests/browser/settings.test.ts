import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { ElementHandle } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'
import { choose, pick, press, record, slide, turn, type, typeTime, type RowAction } from './settingRows.ts'

type Row = readonly [
  id: string,
  title: string,
  /** What the user does to the row. */
  act: RowAction,
  /** Where the change is stored, and as what. */
  path: string,
  value: unknown,
  /** What the rest of the application shows then: an expression that becomes true. */
  effect?: string,
]

const sidebar = (test: string) =>
  `(() => { const bar = document.querySelector('[data-nav]'); return ${test} })()`

/** Every row that keeps something, in page order. */
const rows: readonly Row[] = [
  [
    'theme',
    'Appearance',
    choose('Light'),
    'theme',
    'light',
    'getComputedStyle(document.body).colorScheme !== "" && document.documentElement.dataset.theme === "light"',
  ],
  [
    'accent',
    'Accent theme',
    press('label[title^="Teal water"]'),
    'accent',
    'deep-current',
    'getComputedStyle(document.documentElement).getPropertyValue("--primary-rgb").trim() === "28, 154, 176"',
  ],
  ['volume', 'Volume', slide, 'soundVolume', 0.55],
  ['sound-focus', 'Focus and calm', turn, 'soundCategories.focus', false],
  ['sound-wins', 'Wins', turn, 'soundCategories.wins', false],
  ['sound-notifications', 'Notifications', turn, 'soundCategories.notifications', false],
  ['sound-ui', 'Interface clicks', turn, 'soundCategories.ui', true],
  ['sound', 'Sounds', turn, 'soundEnabled', false],
  ['timefmt', 'Clock', choose('24-hour'), 'general.timeFormat', '24'],
  ['weekstart', 'Week starts on', choose('Sunday'), 'general.weekStartsOn', 0],
  [
    'sidebar-mode',
    'Sidebar style',
    choose('Always expanded'),
    'sidebar.mode',
    'expanded',
    sidebar('bar.getBoundingClientRect().width > 150'),
  ],
  ['sidebar-counts', 'Show counts in the sidebar', turn, 'sidebar.showCounts', true],
  ['spellcheck', 'Underline spelling mistakes', turn, 'writing.spellcheck', true],
  ['arrival', 'When the app opens', choose('Weekdays only'), 'startup.arrival', 'weekdays'],
  ['arrival-beats', 'What Arrival includes', choose('Breath'), 'startup.breath', false],
  [
    'focus-len',
    'Focus session',
    type('45'),
    'timer.focus',
    45,
    'JSON.parse(localStorage.getItem("focus_duration")) == 45',
  ],
  ['short-break', 'Short break', type('8'), 'timer.shortBreak', 8],
  ['long-break', 'Long break', type('20'), 'timer.longBreak', 20],
  ['focus-lines', 'Show focus lines', turn, 'focusLines', false],
  ['music', 'Focus sound', press('input[type="radio"]'), 'currentTrack.id', 'builtin:lofi-dew'],
  ['music-volume', 'Music volume', slide, 'musicVolume', 0.55],
  ['music-on', 'Music while I focus', turn, 'isMusicEnabled', false],
  ['breaks-every', 'Remind me after', choose('90 min'), 'wellness.breaks.everyMin', 90],
  ['breaks', 'Break reminders', turn, 'wellness.breaks.enabled', false],
  ['wind', 'Wind-down before bed', turn, 'wellness.windDown.enabled', true],
  ['bedtime', 'Bedtime', typeTime('Bedtime', '1015PM'), 'wellness.windDown.bedtime', '22:15'],
  ['wind-lead', 'Start winding down', pick('90'), 'wellness.windDown.leadMin', 90],
  ['read-voice', 'Read-aloud voice', choose('System'), 'wellness.voice', 'system'],
  ['task-lead', 'Remind me about tasks', pick('30'), 'taskNotificationMinutes', 30],
  ['motivate-every', 'How often', pick('25'), 'motivationalNotificationInterval', 25],
  ['motivate', 'Gentle nudges', turn, 'motivationalNotificationsEnabled', false],
  ['motivate-topics', 'What they are about', choose('Goals'), 'notifyAboutGoals', false],
  ['notif', 'Notifications', turn, 'notificationsEnabled', false],
  ['quiet', 'Quiet hours', turn, 'notifications.quiet.enabled', true],
  ['autodel-after', 'Remove it after', pick('5'), 'autoDeleteDoneTasksHours', 5],
  ['autodel', 'Tidy finished tasks', turn, 'autoDeleteDoneTasks', false],
  ['work-hours', 'Working hours', typeTime('Work starts', '0730AM'), 'calendar.workStart', '07:30'],
  ['widgets', 'Dashboard widgets', choose('Wellness'), 'dashboardWidgets.dailyArticle', false],
  ['momentum-toasts', 'Reward notes', turn, 'momentum.toasts', false],
  ['momentum-reveals', 'Reveal moments', turn, 'momentum.reveals', false],
  ['momentum', 'Momentum rewards', turn, 'momentum.enabled', false],
  [
    'ext-sidebar',
    'Extensions in the sidebar',
    turn,
    'sidebar.showExtensions',
    false,
    '!document.querySelector(\'[data-nav="extensions"]\')',
  ],
  [
    'capture-key',
    'Quick capture, from anywhere',
    record('Control', 'y'),
    'notes.captureHotkey',
    'CommandOrControl+Y',
  ],
  ['shortcuts', 'In-app shortcuts', record('Alt', 'q'), 'shortcuts.toggleSidebar.key', 'q'],
  ['ai-endpoint', 'Assistant address', type('http://127.0.0.1:9'), 'aiEndpoint', 'http://127.0.0.1:9'],
]

const folder = mkdtempSync(join(tmpdir(), 'pellmora-settings-'))
let app: RunningApp

const start = async () => {
  app = await launchApp({ userData: folder })
  await open()
}
const open = async (query = '') => {
  await app.page.evaluate((hash) => void (location.hash = hash), `#/settings${query}`)
  await app.page.waitForSelector('[aria-label="Find a setting"]')
}
/** All in one look: an Undo does not wait for ever. */
const storedAt = (paths: readonly string[]): Promise<unknown[]> =>
  app.page.evaluate(
    (places) =>
      places.map((where) => {
        const raw = localStorage.getItem(where)
        if (raw !== null) return raw
        let value: unknown = JSON.parse(localStorage.getItem('app-settings') ?? '{}')
        for (const key of where.split('.')) value = (value as Record<string, unknown> | undefined)?.[key]
        return value
      }),
    paths as string[],
  )
const stored = async (path: string) => (await storedAt([path]))[0]
/** Finds a row as a user does. */
const find = async (id: string, title: string) => {
  const search = (await app.page.$('[aria-label="Find a setting"]'))!
  await search.click({ count: 3 })
  await app.page.keyboard.sendCharacter(title)
  // The results follow the typing; rows of the last search are about to go.
  await app.page.waitForSelector(`main ::-p-text(for "${title}")`)
  return (await app.page.waitForSelector(`[data-setting="${id}"]`))!
}
const pressButton = (words: string) => app.page.locator(`::-p-aria([name="${words}"][role="button"])`).click()

beforeAll(start)
afterAll(async () => {
  await app.close()
  removeFolder(folder)
})

describe('the rows of the settings page', () => {
  for (const [id, title, act, path, value, effect] of rows)
    it(`${id} is found, changed and takes effect`, async () => {
      const before = await stored(path)
      expect(before).not.toEqual(value)
      await act(await find(id, title), app.page)
      await expect.poll(() => stored(path)).toEqual(value)
      if (effect) await app.page.waitForFunction(effect)
      // A recorded combination must stay with its recorder.
      expect(await app.page.evaluate(() => location.hash)).toBe('#/settings')
    })

  it('keeps every change over a restart', async () => {
    await app.close()
    await start()
    const kept = await Promise.all(rows.map(async ([id, , , path]) => [id, await stored(path)]))
    expect(kept).toEqual(rows.map(([id, , , , value]) => [id, value]))
  })

  it('resets everything but the music, and Undo brings it all back', async () => {
    await pressButton('Reset all settings')
    await expect.poll(() => stored('theme')).toBe('dark')
    const now = await storedAt(rows.map(([, , , path]) => path))
    expect(rows.filter(([, , , , value], index) => now[index] === value).map(([id]) => id)).toEqual(['music'])
    await pressButton('Undo')
    await expect.poll(() => stored('theme')).toBe('light')
    const back = await storedAt(rows.map(([, , , path]) => path))
    expect(rows.map(([id], index) => [id, back[index]])).toEqual(rows.map(([id, , , , value]) => [id, value]))
  })

  it('resets each row by its own menu', async () => {
    const withoutReset = ['spellcheck', 'music', 'music-volume', 'read-voice', 'shortcuts']
    for (const [id, title, , path, value] of rows) {
      const row = await find(id, title)
      const menu = await row.$(`[aria-label="More for ${title}"]`)
      expect([id, menu === null]).toEqual([id, withoutReset.includes(id)])
      if (!menu) continue
      await menu.evaluate((element) => (element as HTMLElement).click())
      await (await app.page.waitForSelector('[role="menuitem"]'))!.click()
      await expect.poll(() => stored(path), { message: id }).not.toEqual(value)
      await app.page.waitForSelector('[role="menuitem"]', { hidden: true })
    }
  })
})

it('follows a link to a row, leaves a clean address, marks the row and brings the keyboard there', async () => {
  await open('?group=sound&row=quiet')
  await app.page.waitForSelector('[data-setting="quiet"][data-pointed-at]')
  expect(await app.page.evaluate(() => location.hash)).toBe('#/settings')
  expect(await app.page.$eval('main h2', (heading) => heading.textContent)).toBe('Notifications')
  await app.page.keyboard.press('Tab')
  expect(await app.page.$('[data-setting="quiet"] :focus')).not.toBeNull()
})

it('keeps an own MP3 of several megabytes, and gives it back after a removal', async () => {
  const file = join(folder, 'Slow river.mp3')
  writeFileSync(file, Buffer.alloc(4 * 1024 * 1024, 1))
  await open('?row=music')
  const chooser = await app.page.waitForSelector('[aria-label="MP3 file"]')
  await (chooser as ElementHandle<HTMLInputElement>).uploadFile(file)
  const current = () => stored('currentTrack.name')
  await expect.poll(current).toBe('Slow river')

  await app.page.reload()
  await open('?row=music')
  await pressButton('Remove Slow river')
  await expect.poll(current).toBe('Soft rain')
  await pressButton('Undo')
  await expect.poll(current).toBe('Slow river')
  const source = await app.page.evaluate(
    () =>
      (JSON.parse(localStorage.getItem('app-settings')!) as { playlist: { src: string }[] }).playlist[0]!.src,
  )
  expect(source.length).toBeLessThan(100)
})
