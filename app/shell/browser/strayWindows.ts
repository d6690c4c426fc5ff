import type { Browser, Target } from 'puppeteer-core'
import { sizePageTimer } from './pageTimer.ts'

type Rules = {
  /** Where no window can float, the page opens an empty one for its timer. */
  readonly hasPageTimer: boolean
  /** In a development run the browser's tools stay at hand. */
  readonly hasTools: boolean
  /** A browser without a window opens an empty one when it is activated, as in the Dock of a Mac. */
  readonly onActivated: () => void
}

async function close(target: Target): Promise<void> {
  const session = await target.createCDPSession()
  const { targetInfo } = await session.send('Target.getTargetInfo')
  await session.send('Target.closeTarget', { targetId: targetInfo.targetId })
}

/** Closes the windows that the browser opens and that are none of ours. */
export function closeStrayWindows(browser: Browser, { hasPageTimer, hasTools, onActivated }: Rules): void {
  async function look(target: Target): Promise<void> {
    const address = target.url()
    if (/^\w+:\/\/new-?tab/.test(address)) {
      onActivated()
      await close(target)
    } else if (address.startsWith('devtools:')) {
      // "Inspect" stays in the browser's menu: the setting that takes it away also shuts our pipe out.
      if (!hasTools) await close(target)
    } else if (target.type() === 'page' && target.opener()) {
      // The page's own attempts are caught in the page.
      await (hasPageTimer && address === 'about:blank' ? sizePageTimer(target) : close(target))
    }
  }
  // A window may be gone before it has answered.
  browser.on('targetcreated', (target) => void look(target).catch(() => {}))
}
