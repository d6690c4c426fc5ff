/*
 * Groups panel content under a heading. The generated id ties that heading to its section as the
 * accessible name.
 */
import { useId, type ReactNode } from 'react'

type PanelSectionProps = { readonly title: string; readonly children: ReactNode }

export function PanelSection({ title, children }: PanelSectionProps) {
  const id = useId()
  return (
    <section aria-labelledby={id} className="column">
      <h2 id={id} className="caption">
        {title}
      </h2>
      {children}
    </section>
  )
}
