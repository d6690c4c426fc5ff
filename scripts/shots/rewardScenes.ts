import { seen, type Scene } from './scene.ts'

const tall = [1280, 2400] as const
/** The work of the last days has been paid. */
const paid = seen('[aria-label="Activity log"] li')

const scene = (name: string, rest: Partial<Scene> = {}): Scene => ({
  name: `momentum${name}`,
  data: 'week',
  route: 'momentum',
  steps: paid,
  ...rest,
})

export const rewardScenes: readonly Scene[] = [
  scene('', { size: tall }),
  scene('-window'),
  scene('-small', { size: [1000, 700] }),
  scene('-wide', { size: [1920, 1080] }),
  scene('-empty', { data: 'empty', size: tall, steps: seen('[aria-label="Activity log"]') }),
  scene('-heavy', { data: 'heavy', size: tall }),
]
