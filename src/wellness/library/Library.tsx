import { useState } from 'react'
import { Card, Section } from '@/ui/controls/Card.tsx'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { IconButton } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Bookmark, BookmarkCheck, Check, Search, X } from '@/ui/icons/icons.tsx'
import { useHeldPlaces } from '@/ui/page/useHeldPlaces.ts'
import { ArticleArt } from '../articles/art/ArticleArt.tsx'
import { articleReadMinutes, type Article } from '../articles/article.ts'
import { getArticleExtras } from '../articles/articleExtras.ts'
import { wellnessArticles } from '../articles/articles.ts'
import type { ArticleState } from '../wellnessService.ts'
import { filterLibrary, isInProgress, type ArticleStates, type Shelf } from './library.ts'
import styles from './Library.module.css'

const categories = ['All', ...new Set(wellnessArticles.map(({ category }) => category))]

const emptyShelf: Partial<Record<Shelf, string>> = {
  saved: 'Bookmark an article to read it later.',
  continue: 'Articles you start appear here.',
}

const withCount = (label: string, count: number) => (count > 0 ? `${label} (${count})` : label)

function ArticleCard({
  article,
  state,
  onOpen,
  onBookmark,
}: {
  readonly article: Article
  readonly state: ArticleState | undefined
  readonly onOpen: () => void
  readonly onBookmark: () => void
}) {
  const { colors } = getArticleExtras(article.id)
  const isSaved = state?.bookmarked === 1
  return (
    <Card as="li" padding="none" interactive className={styles.card}>
      <div className={styles.cover} style={{ background: `linear-gradient(135deg, ${colors.join(', ')})` }}>
        <ArticleArt id={article.id} color={colors[1]} />
        {state?.read_at && (
          <span className={`row name ${styles.read}`}>
            <Check size={12} strokeWidth={2.5} />
            Read
          </span>
        )}
      </div>
      <div className={styles.words}>
        <div className={`caption ${styles.facts}`}>
          <span>
            {article.category} · {articleReadMinutes(article)} min
          </span>
          <IconButton
            label={isSaved ? 'Remove bookmark' : 'Read later'}
            icon={isSaved ? BookmarkCheck : Bookmark}
            size="sm"
            aria-pressed={isSaved}
            className={styles.bookmark}
            onClick={onBookmark}
          />
        </div>
        <h3>
          <button type="button" className={styles.open} onClick={onOpen}>
            {article.title}
          </button>
        </h3>
        <p>{article.summary}</p>
      </div>
      {state && isInProgress(state) && (
        <ProgressBar label="Read so far" value={state.progress} className={styles.progress} />
      )}
    </Card>
  )
}

type LibraryProps = {
  readonly states: ArticleStates
  readonly onOpen: (article: Article) => void
  readonly onBookmark: (article: Article) => void
}

export function Library({ states, onOpen, onBookmark }: LibraryProps) {
  const [shelf, setShelf] = useState<Shelf>('all')
  const [category, setCategory] = useState('All')
  const [search, setSearch] = useState('')
  const rows = wellnessArticles.map(({ id }) => ({ id: String(id), state: states.get(id) }))
  const { asPlaced, onClickCapture } = useHeldPlaces(rows)
  const placed = new Map(rows.map((row) => [Number(row.id), asPlaced(row).state]))
  const found = filterLibrary(wellnessArticles, placed, { shelf, category, search })
  const count = (of: Shelf) =>
    filterLibrary(wellnessArticles, states, { shelf: of, category: 'All', search: '' }).length

  return (
    <Section title="Library">
      <div className={`row ${styles.tools}`}>
        <Segmented<Shelf>
          label="Shelf"
          value={shelf}
          options={[
            { value: 'all', label: 'All' },
            { value: 'continue', label: withCount('Continue', count('continue')) },
            { value: 'saved', label: withCount('Read later', count('saved')) },
            { value: 'read', label: 'Read' },
          ]}
          onChange={setShelf}
        />
        <div className={styles.search}>
          <TextInput
            type="search"
            icon={Search}
            placeholder="Search articles"
            aria-label="Search articles"
            value={search}
            onChange={setSearch}
          />
          {search && (
            <IconButton
              label="Clear"
              icon={X}
              size="sm"
              className={styles.clear}
              onClick={() => setSearch('')}
            />
          )}
        </div>
      </div>
      <ChipRow label="Category">
        {categories.map((name) => (
          <Chip key={name} selected={name === category} onClick={() => setCategory(name)}>
            {name}
          </Chip>
        ))}
      </ChipRow>
      {found.length === 0 ? (
        <EmptyState compact icon={Bookmark} title={emptyShelf[shelf] ?? 'Nothing matches.'} />
      ) : (
        <ul className={styles.cards} onClickCapture={onClickCapture}>
          {found.map((article) => (
            <ArticleCard
              key={article.id}
              article={article}
              state={states.get(article.id)}
              onOpen={() => onOpen(article)}
              onBookmark={() => onBookmark(article)}
            />
          ))}
        </ul>
      )}
    </Section>
  )
}
