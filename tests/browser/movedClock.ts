import type { Page } from 'puppeteer-core'

/** From the next load on the page's clock starts at `sessionStorage.clock`, when that names a time. */
export const obeyMovedClock = (page: Page) =>
  page.evaluateOnNewDocument(() => {
    const RealDate = Date
    let shift = 0
    const obey = () => {
      const moment = sessionStorage.getItem('clock')
      shift = moment ? new RealDate(moment).getTime() - RealDate.now() : 0
    }
    obey()
    window.addEventListener('clock', obey)
    window.Date = class extends RealDate {
      constructor(...parts: [] | [number]) {
        if (parts.length === 0) super(RealDate.now() + shift)
        else super(...parts)
      }
      static override now = () => RealDate.now() + shift
    } as DateConstructor
  })

/** The page stays as it is, and the user comes back to the window at this moment; `sign` is what it notices first. */
export const sleepUntil = (page: Page, time: string, sign: 'focus' | 'mousemove' = 'focus') =>
  page.evaluate(
    (moment, first) => {
      sessionStorage.setItem('clock', moment)
      window.dispatchEvent(new Event('clock'))
      window.dispatchEvent(new Event(first))
    },
    time,
    sign,
  )
