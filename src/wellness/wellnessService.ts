import { startOfDay } from 'date-fns'
import { atMinutes, dayOfKey } from '@/dates/dates.ts'
import { livedDay, nightEnds } from '@/dates/livedDay.ts'
import { newId, runQuery } from '@/platform/index.ts'
import { insertRow } from '@/platform/writeRows.ts'
import { breakRotation, type PracticeId } from './practices/practices.ts'

export type WellnessToday = {
  /** How often each practice was done. */
  readonly by: Readonly<Partial<Record<PracticeId, number>>>
  /** Screen breaks; they are practices too. */
  readonly breaks: number
  readonly practices: number
  readonly focusMinutes: number
  /** The evening's breathing practice was done since the morning, also after midnight. */
  readonly breathed: boolean
}

/** A row of `article_state`. */
export type ArticleState = {
  readonly article_id: number
  readonly bookmarked: 0 | 1
  /** The furthest point reached, from 0 to 1. */
  readonly progress: number
  /** When the article was first read to its end. */
  readonly read_at: string | null
}

export const unreadArticle = (articleId: number): ArticleState => ({
  article_id: articleId,
  bookmarked: 0,
  progress: 0,
  read_at: null,
})

const total = (counts: readonly number[]) => counts.reduce((sum, count) => sum + count, 0)

export const wellnessLog = {
  log: (kind: PracticeId, seconds = 0): Promise<void> =>
    insertRow('wellness_log', { id: newId(), kind, seconds, created_at: new Date().toISOString() }),

  async today(): Promise<WellnessToday> {
    const now = new Date()
    const start = startOfDay(now).toISOString()
    const morning = atMinutes(dayOfKey(livedDay(now))!, nightEnds).toISOString()
    const [rows, [focus], breaths] = await Promise.all([
      runQuery<{ kind: PracticeId; times: number }>(
        'SELECT kind, COUNT(*) AS times FROM wellness_log WHERE created_at >= ? GROUP BY kind',
        [start],
      ),
      runQuery<{ minutes: number | null }>(
        "SELECT SUM(duration_minutes) AS minutes FROM pomodoro_sessions WHERE type = 'focus' AND start_at >= ?",
        [start],
      ),
      runQuery("SELECT id FROM wellness_log WHERE kind = '478' AND created_at >= ? LIMIT 1", [morning]),
    ])
    const by: WellnessToday['by'] = Object.fromEntries(rows.map(({ kind, times }) => [kind, times]))
    return {
      by,
      breaks: total(breakRotation.map((kind) => by[kind] ?? 0)),
      practices: total(rows.map(({ times }) => times)),
      focusMinutes: focus?.minutes ?? 0,
      breathed: breaths.length > 0,
    }
  },

  articleStates: (): Promise<ArticleState[]> =>
    runQuery<ArticleState>('SELECT article_id, bookmarked, progress, read_at FROM article_state'),

  async setArticleState({ article_id, bookmarked, progress, read_at }: ArticleState): Promise<void> {
    await runQuery(
      `INSERT INTO article_state (article_id, bookmarked, progress, read_at) VALUES (?, ?, ?, ?)
       ON CONFLICT (article_id) DO UPDATE SET bookmarked = excluded.bookmarked, progress = excluded.progress,
         read_at = excluded.read_at`,
      [article_id, bookmarked, progress, read_at],
    )
  },
}
