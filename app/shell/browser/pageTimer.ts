import type { Target } from 'puppeteer-core'

/** The timer with the frame that the browser draws round it. */
const width = 268
const height = 368

/** Some desktops open the window that a page keeps on top as small as it can be; its lower right corner stays. */
export async function sizePageTimer(target: Target): Promise<void> {
  const session = await target.createCDPSession()
  const { windowId, bounds } = await session.send('Browser.getWindowForTarget')
  const { left = 0, top = 0, width: shownWidth = width, height: shownHeight = height } = bounds
  if (shownHeight < height)
    await session.send('Browser.setWindowBounds', {
      windowId,
      bounds: { left: left + shownWidth - width, top: top + shownHeight - height, width, height },
    })
  await session.detach()
}
