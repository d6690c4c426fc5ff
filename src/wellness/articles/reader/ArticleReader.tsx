import { useEffect, useEffectEvent, useRef, type CSSProperties } from 'react'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { ArrowLeft, Bookmark, BookmarkCheck, Check, CheckSquare, Repeat } from '@/ui/icons/icons.tsx'
import { useReducedMotion } from '@/ui/page/useReducedMotion.ts'
import { ArticleArt } from '../art/ArticleArt.tsx'
import { articleReadMinutes, blockSelector, type Article } from '../article.ts'
import { getArticleExtras, type ArticleAction, type ArticleExtras } from '../articleExtras.ts'
import styles from './ArticleReader.module.css'
import { ReadAloudControls } from './ReadAloudControls.tsx'
import { useReadAloud } from './useReadAloud.ts'

const restoreDelayMs = 50

function scrolledFraction({ scrollTop, scrollHeight, clientHeight }: Element): number {
  const distance = scrollHeight - clientHeight
  return distance > 0 ? Math.min(1, Math.max(0, scrollTop / distance)) : 1
}

function TryToday({
  action,
  tried,
  onTry,
}: {
  readonly action: ArticleAction
  readonly tried: boolean
  readonly onTry: (action: ArticleAction) => void | Promise<void>
}) {
  const { run, isBusy } = useInFlight()
  const isHabit = action.kind === 'habit'
  return (
    <div className={`row ${styles.try}`}>
      <div>
        <h3>Try this today</h3>
        <p>{action.title}</p>
      </div>
      {tried ? (
        <span className={`inline ${styles.tried}`}>
          <Check size={16} /> Added to {isHabit ? 'Habits' : 'Tasks'}
        </span>
      ) : (
        <Button
          variant="primary"
          icon={isHabit ? Repeat : CheckSquare}
          busy={isBusy()}
          onClick={() => void run(() => onTry(action))}
        >
          {isHabit ? 'Make it a habit' : 'Add to today'}
        </Button>
      )}
    </div>
  )
}

function Cover({ article, extras }: { readonly article: Article; readonly extras: ArticleExtras }) {
  const [from, to] = extras.colors
  return (
    <header className={styles.cover} style={{ '--cover-from': from, '--cover-to': to } as CSSProperties}>
      <ArticleArt id={article.id} color={to} className={styles.art} />
      <div className={styles.title}>
        <p>
          {article.category} · {articleReadMinutes(article)} min read
        </p>
        <h1>{article.title}</h1>
        <p>{article.summary}</p>
      </div>
    </header>
  )
}

export type ArticleReaderProps = {
  readonly article: Article
  readonly state: { readonly bookmarked: number; readonly progress: number } | undefined
  readonly onBack: () => void
  readonly onBookmark: () => void
  /** How far the article is scrolled, from 0 to 1; called often. */
  readonly onProgress: (fraction: number) => void
  readonly onTry: (action: ArticleAction) => void | Promise<void>
  readonly tried: boolean
}

/** Fills the page. Mount a fresh one for each article. */
export function ArticleReader({
  article,
  state,
  onBack,
  onBookmark,
  onProgress,
  onTry,
  tried,
}: ArticleReaderProps) {
  const extras = getArticleExtras(article.id)
  const { reader, reading, isAvailable } = useReadAloud(article)
  const scroller = useRef<HTMLElement>(null)
  const text = useRef<HTMLDivElement>(null)
  const isStill = useReducedMotion()

  // A large window shows a short article whole: there is nothing to scroll, and nothing more to read.
  const reportWhole = useEffectEvent(() => {
    const area = scroller.current!
    if (area.scrollHeight > 0 && area.scrollHeight <= area.clientHeight) onProgress(1)
  })
  useEffect(() => reportWhole(), [])

  const openedAt = useRef(state?.progress ?? 0)
  useEffect(() => {
    const area = scroller.current!
    area.focus({ preventScroll: true })
    const progress = openedAt.current
    if (progress <= 0.05 || progress >= 0.95) return
    const timer = setTimeout(() => {
      area.scrollTop = progress * (area.scrollHeight - area.clientHeight)
    }, restoreDelayMs)
    return () => clearTimeout(timer)
  }, [])

  useEffect(() => {
    const block = reading.block === null ? null : text.current!.querySelectorAll(blockSelector)[reading.block]
    if (!block) return
    block.setAttribute('data-reading', '')
    block.scrollIntoView({ block: 'center', behavior: isStill ? 'auto' : 'smooth' })
    return () => block.removeAttribute('data-reading')
  }, [reading.block, isStill])

  const isBookmarked = Boolean(state?.bookmarked)
  return (
    <div className={styles.reader}>
      <div className={`row ${styles.bar}`}>
        <Button variant="quiet" icon={ArrowLeft} onClick={onBack}>
          Library
        </Button>
        <ReadAloudControls reader={reader} reading={reading} isAvailable={isAvailable} />
        <IconButton
          label={isBookmarked ? 'Remove bookmark' : 'Read later'}
          icon={isBookmarked ? BookmarkCheck : Bookmark}
          aria-pressed={isBookmarked}
          onClick={onBookmark}
        />
      </div>
      <article
        ref={scroller}
        aria-label={article.title}
        tabIndex={0}
        className={styles.scroller}
        onScroll={(event) => onProgress(scrolledFraction(event.currentTarget))}
      >
        <div className={styles.page}>
          <Cover article={article} extras={extras} />
          <div ref={text} className={styles.text} dangerouslySetInnerHTML={{ __html: article.content }} />
          {extras.takeaway && (
            <Card padding="lg" className={styles.takeaway}>
              <div>
                <h3>Key takeaway</h3>
                <p>{extras.takeaway}</p>
              </div>
              {extras.action && <TryToday action={extras.action} tried={tried} onTry={onTry} />}
            </Card>
          )}
        </div>
      </article>
    </div>
  )
}
