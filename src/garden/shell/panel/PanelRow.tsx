/*
 * Lays out one entry of a side panel: a mark on the left, a title above its text, and whatever the
 * caller adds at the right end. It renders an `li`, so it has to stand inside a list.
 */
import type { ReactNode } from 'react'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { drawIcon, type IconSlot } from '@/ui/icons/iconSlot.tsx'
import { classes } from '@/ui/page/classes.ts'
import styles from './panels.module.css'

type PanelRowProps = {
  /**
   * Ignored when `emoji` is given.
   */
  readonly icon?: IconSlot
  /** In place of an icon. */
  readonly emoji?: string
  readonly title: ReactNode
  readonly text: ReactNode
  /**
   * Changes only the look, through an extra class.
   */
  readonly marked?: boolean
  /** What stands at the right end: a button, a word or nothing. */
  readonly children?: ReactNode
}

export const PanelRow = ({ icon, emoji, title, text, marked, children }: PanelRowProps) => (
  <li className={classes('row', styles.row, marked && styles.marked)}>
    <span className={`centred ${styles.mark}`}>
      {emoji ? <EmojiIcon e={emoji} size={20} /> : drawIcon(icon, 18)}
    </span>
    <div className={`caption grow ${styles.words}`}>
      <strong className="name">{title}</strong>
      <div>{text}</div>
    </div>
    {children}
  </li>
)
