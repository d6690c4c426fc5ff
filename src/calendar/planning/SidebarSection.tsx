import { useId, useState, type ReactNode } from 'react'
import { ChevronDown } from '@/ui/icons/icons.tsx'
import styles from './SidebarSection.module.css'

/** A part of the sidebar that folds; how it stands is forgotten with the page. */
export function CalendarSidebarSection({
  title,
  count,
  defaultOpen = true,
  children,
}: {
  readonly title: string
  readonly count?: number
  readonly defaultOpen?: boolean
  readonly children: ReactNode
}) {
  const [open, setOpen] = useState(defaultOpen)
  const id = useId()
  return (
    <section className={styles.section}>
      <h2>
        <button
          type="button"
          className={`row ${styles.head}`}
          aria-expanded={open}
          aria-controls={id}
          onClick={() => setOpen(!open)}
        >
          {title}
          {count !== undefined && <span className={`caption ${styles.count}`}>{count}</span>}
          <ChevronDown className={styles.arrow} size={15} />
        </button>
      </h2>
      <div id={id} hidden={!open}>
        {open && children}
      </div>
    </section>
  )
}

/** One list under "To plan". It counts all, and shows the first of a long one. */
export function PlanSubList({
  title,
  count,
  shown,
  late = false,
  children,
}: {
  readonly title: string
  readonly count: number
  readonly shown: number
  readonly late?: boolean
  readonly children: ReactNode
}) {
  const [open, setOpen] = useState(true)
  const id = useId()
  return (
    <div className={styles.subList}>
      <h3>
        <button
          type="button"
          className={`row caption ${styles.subHead}`}
          data-late={late || undefined}
          aria-expanded={open}
          aria-controls={id}
          onClick={() => setOpen(!open)}
        >
          <ChevronDown className={styles.arrow} size={13} />
          {title} · {count}
        </button>
      </h3>
      <ul id={id} hidden={!open}>
        {open && children}
        {open && count > shown && <li className={`caption ${styles.more}`}>and {count - shown} more</li>}
      </ul>
    </div>
  )
}
