import { paid } from './rewardScenes.ts'
import { click, inOrder, seen, type Scene, type Step } from './scene.ts'

const unseen = { momentum_streak_seen_day: '', momentum_xp_seen: '140' }
/** Opened once more after the pay, as at a later visit. */
const visit: Step = async (page) => {
  await paid(page)
  await page.evaluate((markers) => Object.assign(localStorage, markers), unseen)
  await page.reload()
  await seen('[role=dialog]')(page)
}
const everythingNew: Step = async (page) => {
  await page.emulateMediaFeatures([])
  await page.evaluate(() => window.AppBridge!.dbQuery('UPDATE reward_badges SET seen = 0'))
}

const scene = (name: string, ...steps: readonly Step[]): Scene => ({
  name,
  data: 'week',
  route: 'momentum',
  storage: unseen,
  steps: inOrder(visit, ...steps),
  after: everythingNew,
})

const next = click('Continue')
const cardIsOut = seen('[role=dialog] [aria-live]:not(:empty)')
const calm: Step = async (page) => {
  await page.emulateMediaFeatures([{ name: 'prefers-reduced-motion', value: 'reduce' }])
  await page.reload()
  await seen('[role=dialog]')(page)
}

/** To be taken while the badges of the sample week are new. */
export const revealScenes: readonly Scene[] = [
  scene('reveal-streak'),
  scene('reveal-xp', next),
  scene('reveal-badge', next, next, cardIsOut),
  scene('reveal-summary', calm),
]
