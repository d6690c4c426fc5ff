import { useEffect, useMemo, useState } from 'react'
import { useStore } from 'zustand'
import { dayKey } from '@/dates/dates.ts'
import { diaryService } from '@/diary/diaryService.ts'
import { createRowStore } from '@/store/rowStore.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { withProgress } from './library/library.ts'
import { unreadArticle, wellnessLog, type ArticleState, type WellnessToday } from './wellnessService.ts'

type DiaryToday = { readonly mood: number | null; readonly hasVault: boolean }
type Rows = {
  /** One entry each; none before the first read. */
  readonly today: readonly WellnessToday[]
  readonly diary: readonly DiaryToday[]
  readonly articles: readonly ArticleState[]
}

const nothingYet: WellnessToday = { by: {}, breaks: 0, practices: 0, focusMinutes: 0, breathed: false }

async function readDiary(): Promise<DiaryToday> {
  const [mood, hasVault] = await Promise.all([diaryService.moodOf(dayKey()), diaryService.hasVault()])
  return { mood, hasVault }
}

export function createWellnessStore() {
  const store = createRowStore<Rows>({
    tables: ['wellness_log', 'pomodoro_sessions', 'article_state', 'diary_entries', 'diary_vault'],
    read: async () => {
      const [today, articles, diary] = await Promise.all([
        wellnessLog.today(),
        wellnessLog.articleStates(),
        readDiary(),
      ])
      return { today: [today], articles, diary: [diary] }
    },
    empty: { today: [], articles: [], diary: [] },
    onFailed: () => toastSink()?.('Could not save that. Try again.', 'error'),
  })

  function changeArticle(id: number, change: (state: ArticleState) => ArticleState): Promise<void> {
    const changed = ({ articles }: Pick<Rows, 'articles'>) =>
      change(articles.find((state) => state.article_id === id) ?? unreadArticle(id))
    return store.change(
      (rows) => ({
        ...rows,
        articles: [...rows.articles.filter((state) => state.article_id !== id), changed(rows)],
      }),
      (saved) => wellnessLog.setArticleState(changed(saved)),
    )
  }

  return {
    ...store,
    toggleBookmark: (id: number) =>
      changeArticle(id, (state) => ({ ...state, bookmarked: state.bookmarked === 1 ? 0 : 1 })),
    saveProgress: (id: number, progress: number) => {
      const now = new Date()
      return changeArticle(id, (state) => withProgress(state, progress, now))
    },
  }
}

export function useWellness(day: string) {
  const [store] = useState(createWellnessStore)
  useEffect(() => store.open(), [store])
  // Yesterday's counts end at midnight.
  useEffect(() => void store.reload(), [store, day])
  const rows = useStore(store.state, (state) => state.rows)
  const articles = useMemo(
    () => new Map(rows.articles.map((state) => [state.article_id, state])),
    [rows.articles],
  )
  return {
    today: rows.today[0] ?? nothingYet,
    mood: rows.diary[0]?.mood ?? null,
    /** Assumed until it is known, so that nothing private is offered to the open. */
    hasVault: rows.diary[0]?.hasVault ?? true,
    articles,
    toggleBookmark: store.toggleBookmark,
    saveProgress: store.saveProgress,
  }
}
