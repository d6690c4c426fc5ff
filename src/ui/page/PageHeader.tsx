import { useLayoutEffect, useRef, type ReactNode } from 'react'
import { classes } from './classes.ts'
import styles from './PageHeader.module.css'
import { topBar } from './topBar.tsx'

type PageHeaderProps = {
  readonly title: ReactNode
  /** What stands under the title. */
  readonly note?: ReactNode
  /** The page's own buttons, at its right edge. */
  readonly children?: ReactNode
  readonly className?: string | undefined
}

/** How every page begins: its name at the left edge, and at the same height on all of them. */
export function PageHeader({ title, note, children, className }: PageHeaderProps) {
  return (
    <header className={classes('wrap', styles.header, className)}>
      <div className={styles.words}>
        <PageTitle>{title}</PageTitle>
        {note && <div className={styles.note}>{note}</div>}
      </div>
      {children && <div className={`row ${styles.actions}`}>{children}</div>}
    </header>
  )
}

/** The name alone, for a page whose first line holds more than a header does. */
export function PageTitle({ children }: { readonly children: ReactNode }) {
  const title = useRef<HTMLHeadingElement>(null)
  useLayoutEffect(() => {
    const tell = (isTitleInSight: boolean) => topBar.setState({ isTitleInSight })
    tell(true)
    const observer = new IntersectionObserver((entries) => tell(entries.at(-1)!.isIntersecting))
    observer.observe(title.current!)
    return () => {
      observer.disconnect()
      tell(false)
    }
  }, [])
  return (
    <h1 ref={title} className={styles.title}>
      {children}
    </h1>
  )
}
