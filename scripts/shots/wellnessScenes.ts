import { click, clickText, inOrder, seen, type Scene } from './scene.ts'

const practice = (id: string) => `wellness?practice=${id}`
const article = 'wellness?articleId=3'
const wellness = { data: 'week', route: 'wellness' } as const

export const wellnessScenes: readonly Scene[] = [
  { ...wellness, name: 'wellness' },
  { ...wellness, name: 'wellness-empty', data: 'empty' },
  { ...wellness, name: 'wellness-small', size: [1000, 700] },
  { ...wellness, name: 'wellness-suggestion', steps: inOrder(clickText('Low'), clickText('Tense')) },
  { ...wellness, name: 'wellness-breath', route: practice('478'), steps: seen('[role=dialog]') },
  { ...wellness, name: 'wellness-steps', route: practice('stretch'), steps: seen('[role=dialog]') },
  { ...wellness, name: 'wellness-grounding', route: practice('ground'), steps: seen('[role=dialog]') },
  { ...wellness, name: 'wellness-gratitude', route: practice('gratitude'), steps: seen('[role=dialog]') },
  { ...wellness, name: 'wellness-library', steps: clickText('Read later') },
  { ...wellness, name: 'wellness-article', route: article, steps: seen('article') },
  {
    ...wellness,
    name: 'wellness-read-aloud',
    route: article,
    steps: inOrder(click('Read aloud'), seen('article [data-reading]')),
  },
  { ...wellness, name: 'wellness-evening', steps: click('Evening routine now') },
]
