import { useEffect, useState } from 'react'
import { onAppHidden } from '@/platform/index.ts'
import type { Article } from '../articles/article.ts'
import { ArticleReader } from '../articles/reader/ArticleReader.tsx'
import type { ArticleState } from '../wellnessService.ts'
import { useArticleAction } from './articleAction.ts'
import { createRestingPlace } from './restingPlace.ts'

type OpenArticleProps = {
  readonly article: Article
  readonly state: ArticleState | undefined
  readonly onBack: () => void
  readonly onBookmark: () => void
  readonly onRead: (progress: number) => void
}

/** The reader with its memory. Mount a fresh one for each article. */
export function OpenArticle({ article, state, onBack, onBookmark, onRead }: OpenArticleProps) {
  const { tried, take } = useArticleAction()
  const [place] = useState(() => createRestingPlace(onRead))
  useEffect(() => {
    const stop = onAppHidden(place.flush)
    return () => {
      stop()
      place.flush()
    }
  }, [place])
  return (
    <ArticleReader
      article={article}
      state={state}
      onBack={onBack}
      onBookmark={onBookmark}
      onProgress={place.report}
      onTry={(action) => take(article, action)}
      tried={tried.includes(article.id)}
    />
  )
}
