import type { Page } from 'puppeteer-core'

/** An ordinary Wednesday morning, so that two runs can be laid side by side. */
export const moment = new Date(2026, 2, 11, 10, 40)

export type Step = (page: Page) => Promise<void>

export type Scene = {
  readonly name: string
  /** What the data folder holds. */
  readonly data: 'week' | 'empty' | 'heavy' | 'newcomer'
  readonly route: string
  readonly size?: readonly [width: number, height: number]
  /** Another hour than the usual one. */
  readonly at?: Date
  /** JSON values in the page's storage before it opens. */
  readonly storage?: Readonly<Record<string, unknown>>
  /** One of the small windows instead of the main one. They follow no theme, so one picture is enough. */
  readonly window?: 'capture' | 'mini'
  /** Brings the page to the moment worth a picture. */
  readonly steps?: Step
  /** Puts back what the steps changed in the data. */
  readonly after?: Step
}

export const inOrder =
  (...steps: readonly Step[]): Step =>
  async (page) => {
    for (const step of steps) await step(page)
  }

export const press =
  (...keys: readonly string[]): Step =>
  async (page) => {
    for (const key of keys) await page.keyboard.press(key as 'Enter')
  }

export const chord =
  (key: string): Step =>
  async (page) => {
    await page.keyboard.down('Control')
    await page.keyboard.press(key as 'KeyK')
    await page.keyboard.up('Control')
  }

export const type =
  (text: string): Step =>
  (page) =>
    page.keyboard.type(text)

/** Presses the button with exactly this accessible name. */
export const click =
  (name: string): Step =>
  (page) =>
    page.locator(`::-p-aria([name="${name}"][role="button"])`).click()

/** Presses whatever shows the text, anywhere or inside of something. */
export const clickText =
  (text: string, inside = ''): Step =>
  (page) =>
    page.locator(`${inside} ::-p-text(${text})`.trim()).click()

export const clickFirst =
  (selector: string): Step =>
  (page) =>
    page.locator(selector).click()

/** Presses also what stands behind something else. */
export const clickAll =
  (selector: string): Step =>
  async (page) => {
    for (const control of await page.$$(selector))
      await control.evaluate((node) => (node as HTMLElement).click())
  }

export const seen =
  (selector: string): Step =>
  async (page) => {
    await page.waitForSelector(selector)
  }

export const send =
  (event: string): Step =>
  (page) =>
    page.evaluate((name) => void window.dispatchEvent(new Event(name)), event)

/** Asks the main process, or the simulated outer world behind it. */
export const invoke =
  (channel: string, command: object): Step =>
  (page) =>
    page.evaluate(async (...request) => void (await window.AppBridge!.invoke(...request)), channel, command)
