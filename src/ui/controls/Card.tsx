import { useId, type HTMLAttributes, type ReactNode, type Ref } from 'react'
import { classes } from '../page/classes.ts'
import styles from './Card.module.css'

export type CardProps = HTMLAttributes<HTMLElement> & {
  readonly as?: 'div' | 'section' | 'article' | 'li' | 'aside'
  readonly padding?: 'none' | 'sm' | 'md' | 'lg'
  /** "accent" marks the one card to look at; "sunken" is a quiet well. */
  readonly tone?: 'card' | 'raised' | 'sunken' | 'accent'
  /** Answers the pointer; the press itself belongs to a button or link inside. */
  readonly interactive?: boolean
  readonly ref?: Ref<HTMLElement>
}

const paddings = {
  none: undefined,
  sm: styles.paddingSmall,
  md: styles.paddingMedium,
  lg: styles.paddingLarge,
}

export function Card({
  as: Element = 'div',
  padding = 'md',
  tone = 'card',
  interactive = false,
  className,
  ref,
  ...rest
}: CardProps) {
  return (
    <Element
      {...rest}
      ref={ref as Ref<never>}
      className={classes(
        styles.card,
        styles[tone],
        paddings[padding],
        interactive && styles.interactive,
        className,
      )}
    />
  )
}

export type SectionProps = Omit<HTMLAttributes<HTMLElement>, 'title'> & {
  readonly title: ReactNode
  readonly description?: ReactNode
  /** Buttons at the right end of the title's line. */
  readonly actions?: ReactNode
  readonly level?: 2 | 3 | 4
}

/** A titled group on the page, held together by distance instead of a box. */
export function Section({
  title,
  description,
  actions,
  level = 2,
  className,
  children,
  ...rest
}: SectionProps) {
  const id = useId()
  const Heading = `h${level}` as const
  return (
    <section aria-labelledby={id} {...rest} className={classes('column', styles.section, className)}>
      <header className={`row ${styles.header}`}>
        <div className={styles.titles}>
          <Heading id={id}>{title}</Heading>
          {description && <p className="hint">{description}</p>}
        </div>
        {actions && <div className={styles.actions}>{actions}</div>}
      </header>
      {children}
    </section>
  )
}
