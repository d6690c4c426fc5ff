import type { Page } from 'puppeteer-core'

/** From the next load on the page's clock starts at `sessionStorage.clock`, when that names a time. */
export const obeyMovedClock = (page: Page) =>
  page.evaluateOnNewDocument(() => {
    const RealDate = Date
    const moment = sessionStorage.getItem('clock')
    const shift = moment ? new RealDate(moment).getTime() - RealDate.now() : 0
    window.Date = class extends RealDate {
      constructor(...parts: [] | [number]) {
        if (parts.length === 0) super(RealDate.now() + shift)
        else super(...parts)
      }
      static override now = () => RealDate.now() + shift
    } as DateConstructor
  })
