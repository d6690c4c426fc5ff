import { useId, type ReactNode } from 'react'
import styles from './panels.module.css'

type PanelSectionProps = { readonly title: string; readonly children: ReactNode }

export function PanelSection({ title, children }: PanelSectionProps) {
  const id = useId()
  return (
    <section aria-labelledby={id} className={`column ${styles.section}`}>
      <h2 id={id} className="caption">
        {title}
      </h2>
      {children}
    </section>
  )
}
