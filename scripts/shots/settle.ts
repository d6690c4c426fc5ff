import type { Page } from 'puppeteer-core'

/** Frames in a row without a change. A part that is fetched first may show nothing for 300 ms. */
const stillFrames = 24
/** Some pages never rest. */
const longestMs = 2000
/**
 * Where endless animations stand in every picture. Drawing one behind a blurred dialog keeps a processor busy where
 * there is no graphics chip.
 */
const loopMomentMs = 1000

/** Fonts, lists and the last transition have come to an end. */
export async function settle(page: Page, frames = stillFrames): Promise<void> {
  await page.evaluate(
    async (wanted, longest, loopMoment) => {
      await document.fonts.ready
      const end = performance.now() + longest
      let still = 0
      const changes = new MutationObserver(() => (still = 0))
      changes.observe(document, { subtree: true, childList: true, attributes: true, characterData: true })
      while (still < wanted && performance.now() < end) {
        // Answered after everything that the page has asked for before.
        if (still === 0) await window.AppBridge!.dbQuery('SELECT 1')
        still += 1
        await new Promise((resolve) => requestAnimationFrame(resolve))
        for (const animation of document.getAnimations()) {
          if (animation.playState !== 'running') continue
          const ends = Number(animation.effect?.getComputedTiming().endTime)
          if (ends === Infinity) {
            animation.pause()
            animation.currentTime = loopMoment
          } else {
            still = 0
            // Nobody waits for a transition here.
            if (ends < 1000) animation.finish()
          }
        }
      }
      changes.disconnect()
    },
    frames,
    longestMs,
    loopMomentMs,
  )
}
