import { differenceInCalendarDays } from 'date-fns'
import { Link } from 'react-router-dom'
import { BookOpen } from '@/ui/icons/icons.tsx'
import { ArticleArt } from '@/wellness/articles/art/ArticleArt.tsx'
import { getArticleExtras } from '@/wellness/articles/articleExtras.ts'
import { wellnessArticles } from '@/wellness/articles/articles.ts'
import styles from './WellnessCheckinCard.module.css'

const firstDay = new Date(2020, 0, 1)

/** Another article each day. */
export function TodaysRead({ now }: { readonly now: Date }) {
  const article = wellnessArticles[differenceInCalendarDays(now, firstDay) % wellnessArticles.length]
  if (!article) return null
  const { colors } = getArticleExtras(article.id)
  return (
    <Link to={`/wellness?articleId=${article.id}`} className={`row ${styles.read}`}>
      <span className={styles.cover} style={{ background: `linear-gradient(135deg, ${colors.join(', ')})` }}>
        <ArticleArt id={article.id} color={colors[1]} />
      </span>
      <span className={styles.article}>
        <small className="row caption">
          <BookOpen size={13} /> Today&apos;s read
        </small>
        <b className="name truncate">{article.title}</b>
        <small className="row caption">{article.readTime}</small>
      </span>
    </Link>
  )
}
