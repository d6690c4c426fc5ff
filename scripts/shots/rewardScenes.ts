import { clickFirst, inOrder, seen, type Scene, type Step } from './scene.ts'

const tall = [1280, 2600] as const
/** What is new since the last visit would cover the page. */
const withoutReveal = { 'app-settings': { momentum: { reveals: false } } }
/** The work of the last days has been paid, which takes its time when it is the first pay for a long history. */
export const paid: Step = async (page) => {
  await page.waitForSelector('[aria-label="Activity log"] li', { timeout: 60_000 })
}

const scene = (name: string, rest: Partial<Scene> = {}): Scene => ({
  name: `momentum${name}`,
  data: 'week',
  route: 'momentum',
  storage: withoutReveal,
  steps: paid,
  ...rest,
})

const scrollTo =
  (selector: string): Step =>
  async (page) => {
    const part = await page.waitForSelector(selector)
    await part?.evaluate((node) => node.scrollIntoView({ block: 'center' }))
  }

export const rewardScenes: readonly Scene[] = [
  scene('', { size: tall }),
  scene('-window'),
  scene('-small', { size: [1000, 700] }),
  scene('-small-quests', {
    size: [1000, 700],
    steps: inOrder(paid, scrollTo('[aria-label="Quests"]')),
  }),
  scene('-wide', { size: [1920, 1080] }),
  scene('-off', { storage: { 'app-settings': { momentum: { enabled: false } } }, steps: seen('main h1') }),
  scene('-empty', { data: 'empty', size: tall, steps: seen('[aria-label="Activity log"]') }),
  scene('-heavy', { data: 'heavy', size: tall }),
  scene('-claimed', {
    steps: inOrder(paid, clickFirst('[aria-label="Quests"] button'), seen('[role=status]')),
  }),
]
