import { expect, test } from 'vitest'
import { articleBlocks, articleReadMinutes, type Article } from './article.ts'
import { articleExtrasById, getArticleExtras } from './articleExtras.ts'
import { wellnessArticles } from './articles.ts'

const lengths = (texts: readonly string[]) => {
  const sorted = texts.map((text) => text.length).sort((a, b) => a - b)
  return [sorted[0], sorted.at(-1)]
}
const within = (texts: readonly string[], least: number, most: number) => {
  const [shortest, longest] = lengths(texts)
  expect(shortest).toBeGreaterThanOrEqual(least)
  expect(longest).toBeLessThanOrEqual(most)
}

test('the library keeps its order, categories, reading times and the form of every text', () => {
  expect(
    wellnessArticles.map((article) => {
      const tags = (name: string) => article.content.split(`<${name}>`).length - 1
      return [
        article.id,
        article.category,
        articleReadMinutes(article),
        tags('h3'),
        tags('p'),
        tags('li'),
      ].join(' ')
    }),
  ).toEqual([
    '1 Focus 8 5 3 11',
    '2 Mindfulness 6 4 3 3',
    '3 Health 7 4 3 7',
    '4 Lifestyle 9 4 3 3',
    '5 Technique 5 4 3 5',
    '6 Health 6 5 5 0',
    '7 Health 5 3 2 5',
    '8 Mindset 5 4 4 3',
    '9 Routine 6 3 2 5',
    '10 Health 7 4 3 3',
    '11 Technique 3 4 3 4',
    '12 Health 4 4 4 0',
    '13 Mindset 5 3 2 4',
    '14 Health 6 4 4 0',
    '15 Lifestyle 6 4 4 0',
    '16 Technique 5 3 3 0',
    '17 Mindset 6 3 2 4',
    '18 Technique 4 4 4 0',
    '19 Mindset 7 4 4 0',
    '20 Mindset 5 4 4 0',
  ])
})

test.each(wellnessArticles.map((article) => [article.title, article] as const))(
  '%s is well formed, and nothing in it escapes the reading order',
  (_, { content }) => {
    const outsideOfBlocks = content
      .replace(/<(h3|p|li)>([\s\S]*?)<\/\1>/g, (__, ___, inner: string) => {
        expect(inner.replace(/<(strong|em)>[^<>]+<\/\1>/g, '')).not.toMatch(/[<>&]/)
        return ''
      })
      .replace(/<(ul|ol)>\s*<\/\1>/g, '')
    expect(outsideOfBlocks.trim()).toBe('')
    expect(articleBlocks(content).every((block) => block.text.length > 0)).toBe(true)
  },
)

test('titles, summaries, takeaways and actions fit the places that show them', () => {
  const extras = wellnessArticles.map((article) => articleExtrasById[article.id]!)
  const actions = extras.flatMap((extra) => extra.action ?? [])
  const habits = actions.filter((action) => action.kind === 'habit')
  const tasks = actions.filter((action) => action.kind === 'task')
  expect([tasks.length, habits.length]).toEqual([12, 8])
  within(
    wellnessArticles.map((article) => article.title),
    16,
    33,
  )
  within(
    wellnessArticles.map((article) => article.summary),
    79,
    120,
  )
  within(
    extras.map((extra) => extra.takeaway),
    55,
    92,
  )
  within(
    tasks.map((action) => action.title),
    36,
    52,
  )
  within(
    habits.map((action) => action.title),
    4,
    40,
  )
  within(
    habits.map((action) => action.tiny),
    11,
    52,
  )
})

test.each([21, 0, undefined, null])('article %s has the plain extras', (id) => {
  expect(getArticleExtras(id)).toEqual({
    emoji: '📖',
    colors: ['#4988c4', '#2b5f8f'],
    takeaway: '',
    action: null,
  })
})

test.each<[Partial<Article> | undefined, number]>([
  [{ readTime: '3 min read' }, 3],
  [{ readTime: '0 min read' }, 5],
  [{ readTime: 'about 8 min' }, 5],
  [{}, 5],
  [undefined, 5],
])('the reading time of %j is %i minutes', (article, minutes) => {
  expect(articleReadMinutes(article)).toBe(minutes)
})
