import { Link } from 'react-router-dom'
import type { SidebarSettings } from '@/settings/defaultSettings.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Pin, X } from '@/ui/icons/icons.tsx'
import { Tooltip } from '@/ui/controls/Tooltip.tsx'
import { LogoMark } from '../logo/LogoMark.tsx'
import styles from './Sidebar.module.css'

type SidebarTopProps = {
  readonly expanded: boolean
  readonly narrow: boolean
  readonly mode: SidebarSettings['mode']
  readonly pinned: boolean
  /** The label of the toggle's own key combination; empty without one. */
  readonly toggleKeys: string
  readonly onToggle: () => void
  readonly onSelect: () => void
}

function pinName({ narrow, mode, pinned }: Pick<SidebarTopProps, 'narrow' | 'mode' | 'pinned'>): string {
  if (narrow) return 'Close menu'
  if (mode === 'expanded') return 'Collapse to the slim rail'
  return pinned ? 'Unpin the sidebar' : 'Pin the sidebar open'
}

export function SidebarTop({ expanded, toggleKeys, onToggle, onSelect, ...situation }: SidebarTopProps) {
  const { narrow, mode, pinned } = situation
  const name = pinName(situation)
  const isFilled = !narrow && (pinned || mode === 'expanded')
  return (
    <div className={styles.top}>
      <Link
        to="/"
        className={styles.logo}
        aria-label="Pellmora, go to Today"
        tabIndex={expanded ? 0 : -1}
        draggable={false}
        onClick={onSelect}
      >
        <span className={`centred ${styles.mark}`}>
          <LogoMark size={24} />
        </span>
        <span className={styles.name} aria-hidden>
          Pellmora
        </span>
      </Link>
      <span className={styles.pin} data-filled={isFilled || undefined}>
        <Tooltip label={narrow || !toggleKeys ? name : `${name} (${toggleKeys})`} side="right">
          <IconButton
            label={name}
            icon={narrow ? X : Pin}
            size="sm"
            tooltip={false}
            tabIndex={expanded ? 0 : -1}
            onClick={onToggle}
          />
        </Tooltip>
      </span>
    </div>
  )
}
