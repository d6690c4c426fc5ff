import type { KeyInput } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'
import { seriousFindings, type Finding } from './seriousFindings.ts'

let app: RunningApp
const waitFor = (selector: string) => app.page.waitForSelector(selector)
const isGone = (selector: string) => app.page.waitForSelector(selector, { hidden: true })

async function press(...keys: KeyInput[]): Promise<void> {
  const last = keys.pop()!
  for (const key of keys) await app.page.keyboard.down(key)
  await app.page.keyboard.press(last)
  for (const key of keys) await app.page.keyboard.up(key)
}

/** The accessible name of what has the focus, as far as the frame gives names. */
const focused = () =>
  app.page.evaluate(() => {
    const element = document.activeElement
    return element?.getAttribute('aria-label') || element?.textContent || ''
  })

async function tabTo(name: string | RegExp): Promise<void> {
  for (let step = 0; step < 60; step++) {
    await press('Tab')
    const here = await focused()
    if (typeof name === 'string' ? here === name : name.test(here)) return
  }
  throw new Error(`Tab never comes to ${name}.`)
}

const route = () => app.page.evaluate(() => location.hash)
async function go(to: string): Promise<void> {
  await app.page.evaluate((hash) => {
    location.hash = hash
  }, `#${to}`)
  await app.page.waitForFunction((hash) => location.hash === hash, {}, `#${to}`)
}

describe('the frame by keyboard alone', () => {
  beforeAll(async () => {
    app = await launchApp()
  })
  afterAll(() => app.close())

  it('opens each header panel, closes one thing with one Escape and gives the focus back', async () => {
    await go('/extensions')
    for (const [name, panel] of [
      [/^Notifications,/, '[role="dialog"][aria-label="Notifications"]'],
      ['Set up your profile', '[role="menu"][aria-label="Profile menu"]'],
      [/^Search or jump to/, '[role="dialog"][aria-label="Search or jump to"]'],
    ] as const) {
      await tabTo(name)
      await press('Enter')
      await waitFor(panel)
      await press('Escape')
      await isGone(panel)
      expect(await focused()).toMatch(name)
    }
  })

  it.each(['no-preference', 'reduce'])(
    'a menu and a date picker take the keyboard (motion: %s)',
    async (value) => {
      await app.page.emulateMediaFeatures([{ name: 'prefers-reduced-motion', value }])
      await go('/notes')
      await (await waitFor('::-p-aria([name="New"][role="button"])'))!.focus()
      await press('Enter')
      await waitFor(':is([role="menu"], [role="menu"] *):focus')
      await press('Escape')

      await go('/calendar')
      await (await waitFor('main ::-p-aria([name="New"][role="button"])'))!.focus()
      await press('Enter')
      await (await waitFor('[role="dialog"] [aria-label^="Date"][aria-haspopup]'))!.focus()
      await press('Enter')
      await waitFor('[data-day]:focus')
      await press('Escape')
      await press('Escape')
      await isGone('[role="dialog"]')
    },
  )

  it('chooses a look in the profile menu', async () => {
    await tabTo('Set up your profile')
    await press('Enter')
    await waitFor('[role="menu"]')
    await press('End')
    await press('ArrowUp')
    expect(await focused()).toBe('Light')
    await press('Enter')
    await app.page.waitForFunction(() => document.documentElement.dataset.theme === 'light')
    await press('Escape')
  })

  it('goes anywhere from the palette, also to a settings row', async () => {
    await press('Control', 'k')
    await waitFor('[role="combobox"]')
    await app.page.keyboard.type('deep work')
    await press('Enter')
    await isGone('[role="combobox"]')
    expect(await route()).toBe('#/focus')

    await press('Control', 'k')
    await waitFor('[role="combobox"]')
    // Neither Tab nor the page's own shortcuts lead out of it.
    await press('Tab')
    await press('Alt', 't')
    expect([await focused(), await route()]).toEqual(['Search or jump to', '#/focus'])
    await app.page.keyboard.type('dark')
    await app.page.waitForFunction(() =>
      document.querySelector('[role="option"]')?.textContent?.startsWith('Appearance'),
    )
    await press('Enter')
    await app.page.waitForFunction(() => location.hash.startsWith('#/settings'))
  })

  it('closes a dialog, and nothing under it', async () => {
    await go('/extensions')
    await waitFor('[role="switch"]')
    await tabTo('See what it adds')
    await press('Enter')
    await waitFor('[role="dialog"]')
    // A dialog wants its answer first.
    await press('Control', 'k')
    expect(await app.page.$('[role="combobox"]')).toBeNull()
    await press('Escape')
    await isGone('[role="dialog"]')
    expect(await focused()).toBe('See what it adds')
  })

  it('walks through the sidebar', async () => {
    await app.page.focus('[data-nav="tasks"]')
    await press('ArrowDown')
    await press('ArrowDown')
    await press('Enter')
    await app.page.waitForFunction(() => location.hash === '#/calendar')
    await press('Control', '2')
    await app.page.waitForFunction(() => location.hash === '#/tasks')
    // The page that a key has opened is in sight there, also where the list is higher than the window.
    await app.page.setViewport({ width: 911, height: 512 })
    await press('Control', '9')
    const here = await waitFor('[data-tour="sidebar"] [aria-current="page"]:not([data-nav="tasks"])')
    await expect.poll(() => here!.isIntersectingViewport({ threshold: 1 })).toBe(true)
    await app.page.setViewport(null)
  })

  it('keeps Tab inside the drawer of a narrow window', async () => {
    await go('/extensions')
    // A change of screen closes the drawer.
    await waitFor('[data-nav="extensions"][aria-current="page"]')
    await app.page.setViewport({ width: 680, height: 700 })
    await tabTo('Open menu')
    await press('Enter')
    await waitFor('[data-nav]:focus')
    for (let step = 0; step < 20; step++) {
      await press('Tab')
      expect(await app.page.$('[data-tour="sidebar"] :focus')).not.toBeNull()
    }
    await press('Escape')
    await waitFor('[aria-label="Open menu"]:focus')
    await app.page.setViewport(null)
  })

  it('leaves the tour with one Escape, back where it began', async () => {
    await go('/extensions')
    await press('Control', 'k')
    await waitFor('[role="combobox"]')
    await app.page.keyboard.type('take the tour')
    await press('Enter')
    const card = '[role="dialog"][aria-label="Quick tour"]'
    await waitFor(`${card}[data-ready]`)
    await press('ArrowRight')
    await press('ArrowRight')
    await app.page.waitForFunction(() => location.hash === '#/tasks')
    await press('Escape')
    await isGone(card)
    expect(await route()).toBe('#/extensions')
  })
})

describe('a first start', () => {
  beforeAll(async () => {
    app = await launchApp({ newcomer: true })
  })
  afterAll(() => app.close())

  it('shows nothing of Today before the welcome', async () => {
    const { identifier } = await app.page.evaluateOnNewDocument(() => {
      const look = () => {
        if (document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest('main'))
          document.body.dataset.sawToday = ''
        requestAnimationFrame(look)
      }
      look()
    })
    await app.page.reload()
    await waitFor('input[placeholder="Your name"]')
    await app.page.removeScriptToEvaluateOnNewDocument(identifier)
    expect(await app.page.$('[data-saw-today]')).toBeNull()
  })

  it('greets once, remembers the name and leads through the whole tour', async () => {
    const name = 'input[placeholder="Your name"]'
    await waitFor(`${name}:focus`)
    expect(await seriousFindings(app.page)).toEqual([])
    // As before the logo has drawn itself and the field takes the focus: nothing typed so early is lost.
    await app.page.$eval('[role="dialog"]', (screen) => (screen as HTMLElement).focus())
    await app.page.keyboard.type('Maya ')
    expect(await app.page.$eval(name, (field) => (field as HTMLInputElement).value)).toBe('Maya ')
    await press('Enter')
    const card = '[role="dialog"][aria-label="Quick tour"]'
    for (let step = 1; step <= 7; step++) {
      await app.page.waitForFunction(
        (selector, count) => document.querySelector(selector)?.textContent?.startsWith(count),
        {},
        `${card}[data-ready]`,
        `${step} of 7`,
      )
      await press('Enter')
    }
    await isGone(card)
    await waitFor('[aria-label="Profile menu for Maya"]')
    expect(await route()).toBe('#/')
    await app.page.waitForFunction(async () => {
      const rows = await window.AppBridge!.dbQuery("SELECT value FROM app_meta WHERE key = 'onboarding'")
      return JSON.stringify(rows).includes('done')
    })

    await app.page.reload()
    await waitFor('[data-tour="search"]')
    await new Promise((resolve) => setTimeout(resolve, 500))
    expect(await app.page.$('[role="dialog"]')).toBeNull()
  })

  it('offers the tour to somebody who already has data, and records no replay', async () => {
    await app.page.evaluate(async () => {
      await window.AppBridge!.dbQuery("DELETE FROM app_meta WHERE key = 'onboarding'")
      await window.AppBridge!.dbQuery(
        "INSERT INTO tasks (id, title, created_at) VALUES ('old', 'An old task', '2026-01-01')",
      )
    })
    await app.page.reload()
    const offer = await waitFor('::-p-text(Take the tour)')
    await offer!.click()
    await waitFor('[role="dialog"][aria-label="Quick tour"][data-ready]')
    await press('Escape')
    const [row] = await app.page.evaluate(
      () =>
        window.AppBridge!.dbQuery("SELECT value FROM app_meta WHERE key = 'onboarding'") as Promise<
          { value: string }[]
        >,
    )
    expect(JSON.parse(row!.value)).toMatchObject({ existing: true, tour: null })
  })
})

describe('accessibility', () => {
  beforeAll(async () => {
    app = await launchApp()
  })
  afterAll(() => app.close())

  const routes = [
    '/',
    '/tasks',
    '/goals',
    '/calendar',
    '/diary',
    '/focus',
    '/habits',
    '/notes',
    '/wellness',
    '/settings',
    '/profile',
    '/extensions',
    '/momentum',
    '/grove',
  ]
  it.each(['dark', 'light'])('finds nothing serious on any screen in the %s theme', async (theme) => {
    await app.page.evaluate((look) => localStorage.setItem('theme', look), theme)
    await app.page.reload()
    await waitFor('[data-tour="search"]')
    const findings: Record<string, readonly Finding[]> = {}
    for (const screen of routes) {
      await go(screen)
      await app.page.waitForFunction(() => document.querySelector('main')?.childElementCount)
      await new Promise((resolve) => setTimeout(resolve, 150))
      const found = await seriousFindings(app.page)
      if (found.length > 0) findings[screen] = found
    }
    for (const [name, keys] of [['palette', ['Control', 'k']]] as const) {
      await press(...keys)
      await waitFor('[role="combobox"]')
      const found = await seriousFindings(app.page)
      if (found.length > 0) findings[name] = found
      await press('Escape')
    }
    for (const trigger of ['[aria-label^="Notifications"]', '[aria-label="Set up your profile"]']) {
      await app.page.click(trigger)
      const found = await seriousFindings(app.page)
      if (found.length > 0) findings[trigger] = found
      await press('Escape')
    }
    expect(findings).toEqual({})
  })
})
