import { oneLine } from '@/dates/dates.ts'

export type ArticleCategory =
  'Focus' | 'Mindfulness' | 'Health' | 'Lifestyle' | 'Technique' | 'Mindset' | 'Routine'

export type Article = {
  readonly id: number
  readonly title: string
  readonly summary: string
  readonly category: ArticleCategory
  /** Such as "8 min read". */
  readonly readTime: string
  /** Only h3, p, ul, ol, li, strong and em. Run scripts/narration after a change: every block has a recording. */
  readonly content: string
}

const UNKNOWN_MINUTES = 5

export const articleReadMinutes = (article?: Partial<Pick<Article, 'readTime'>> | null): number =>
  Number.parseInt(article?.readTime ?? '', 10) || UNKNOWN_MINUTES

/** What is read aloud in one go. */
export type ArticleBlock = { readonly kind: 'heading' | 'text'; readonly text: string }

/** The elements of a block, as a selector for the rendered text; it finds them in the order of `articleBlocks`. */
export const blockSelector = 'h3, p, li'

export const articleBlocks = (content: string): readonly ArticleBlock[] =>
  Array.from(content.matchAll(/<(h3|p|li)>([\s\S]*?)<\/\1>/g), ([, tag, inner = '']) => ({
    kind: tag === 'h3' ? 'heading' : 'text',
    text: oneLine(inner.replace(/<[^>]+>/g, '')),
  }))
