import type { ReactNode } from 'react'
import { drawIcon, type IconSlot } from '@/ui/icons/iconSlot.tsx'
import styles from './PageSection.module.css'

type HeadingProps = {
  readonly icon: IconSlot
  readonly title: string
  readonly note?: string
}

export const SectionHeading = ({ icon, title, note }: HeadingProps) => (
  <header className={styles.heading}>
    <span className={styles.icon}>{drawIcon(icon, 18)}</span>
    <h2>{title}</h2>
    {note && <p className="hint">{note}</p>}
  </header>
)

/** A part of the Momentum page under its heading. */
export const PageSection = ({
  label,
  children,
  ...heading
}: HeadingProps & { readonly label: string; readonly children: ReactNode }) => (
  <section aria-label={label} className={styles.section}>
    <SectionHeading {...heading} />
    {children}
  </section>
)
