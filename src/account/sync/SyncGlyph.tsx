/*
 * Draws a cloud for the given sync kind and lays a small badge over it for some kinds.
 */
import { AlertCircle, Check, Cloud, CloudOff, RefreshCw, type IconComponent } from '@/ui/icons/icons.tsx'
import styles from './SyncGlyph.module.css'
import type { SyncKind } from './syncWords.ts'

/**
 * Of the kinds missing here, 'decision' still gets an empty badge, while 'offline' and 'idle' get
 * none.
 */
const badges: Partial<Record<SyncKind, IconComponent>> = {
  synced: Check,
  syncing: RefreshCw,
  error: AlertCircle,
}

/** A cloud with a small mark at its corner. */
export function SyncGlyph({ kind }: { readonly kind: SyncKind }) {
  const Badge = badges[kind]
  const Icon = kind === 'offline' ? CloudOff : Cloud
  return (
    <span aria-hidden className={styles.glyph} data-kind={kind}>
      <Icon size={18} />
      {(Badge || kind === 'decision') && (
        <span className={styles.badge}>{Badge && <Badge size={11} strokeWidth={3} />}</span>
      )}
    </span>
  )
}
