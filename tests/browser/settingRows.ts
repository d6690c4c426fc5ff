import type { ElementHandle, Page } from 'puppeteer-core'

/** What the user does to a row of the settings page. */
export type RowAction = (row: ElementHandle, page: Page) => Promise<void>

export const press =
  (selector: string): RowAction =>
  async (row) => {
    const target = await row.$(selector)
    await target!.evaluate((element) => (element as HTMLElement).click())
  }
export const turn = press('[role="switch"]')
export const choose = (words: string): RowAction => press(`button::-p-text(${words})`)
export const pick =
  (value: string): RowAction =>
  async (row) => {
    await (await row.$('select'))!.select(value)
  }
export const type =
  (text: string): RowAction =>
  async (row, page) => {
    await (await row.$('input:not([role="switch"])'))!.focus()
    await page.keyboard.press('Home')
    await page.keyboard.down('Shift')
    await page.keyboard.press('End')
    await page.keyboard.up('Shift')
    await page.keyboard.type(text)
    // What follows the setting hears of the last key once the page has drawn it.
    await page.evaluate(() => new Promise((heard) => requestAnimationFrame(() => setTimeout(heard))))
  }
/** Each time of a row arrives by itself, in any order. */
export const typeTime =
  (label: string, text: string): RowAction =>
  async (row, page) => {
    await (await row.waitForSelector(`button[aria-haspopup="dialog"][aria-label^="${label}"]`))!.click()
    await page.locator('::-p-aria([name="Type a time"])').click()
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
    await page.keyboard.press('Escape')
  }
export const slide: RowAction = async (row, page) => {
  await (await row.$('input[type="range"]'))!.focus()
  await page.keyboard.press('ArrowRight')
}
export const record =
  (modifier: 'Control' | 'Alt', key: 'y' | 'q'): RowAction =>
  async (row, page) => {
    await (await row.$('button[aria-description]'))!.click()
    await page.keyboard.down(modifier)
    await page.keyboard.press(key)
    await page.keyboard.up(modifier)
  }
