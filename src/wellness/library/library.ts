import type { Article } from '../articles/article.ts'
import type { ArticleState } from '../wellnessService.ts'

export type Shelf = 'all' | 'continue' | 'saved' | 'read'
export type ArticleStates = ReadonlyMap<number, ArticleState | undefined>

/** Where an article counts as begun. */
const begunAt = 0.05
/** And where as read. */
const readAt = 0.9

export const isInProgress = (state: ArticleState | undefined): boolean =>
  state !== undefined && state.progress > begunAt && !state.read_at

const onShelf: Readonly<Record<Shelf, (state: ArticleState | undefined) => boolean>> = {
  all: () => true,
  continue: isInProgress,
  saved: (state) => state?.bookmarked === 1,
  read: (state) => Boolean(state?.read_at),
}

export function filterLibrary(
  articles: readonly Article[],
  states: ArticleStates,
  { shelf, category, search }: { readonly shelf: Shelf; readonly category: string; readonly search: string },
): Article[] {
  const query = search.trim().toLowerCase()
  return articles.filter(
    (article) =>
      onShelf[shelf](states.get(article.id)) &&
      (category === 'All' || article.category === category) &&
      `${article.title}\n${article.summary}`.toLowerCase().includes(query),
  )
}

/** Reading never takes anything back: the furthest point stays, and so does the day on which the end was reached. */
export const withProgress = (state: ArticleState, progress: number, now: Date): ArticleState => ({
  ...state,
  progress: Math.max(progress, state.progress),
  read_at: state.read_at ?? (progress >= readAt ? now.toISOString() : null),
})
