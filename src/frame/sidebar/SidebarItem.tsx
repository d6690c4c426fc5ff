import { memo, type ReactNode } from 'react'
import { NavLink } from 'react-router-dom'
import type { IconComponent } from '@/ui/icons/icons.tsx'
import type { NavItem } from '../navigation.ts'
import type { FocusRingState } from './focusRing.ts'
import { FocusRing } from './FocusRing.tsx'
import styles from './SidebarItem.module.css'
import type { SidebarSignal } from './sidebarSignals.ts'
import type { TooltipHandlers, TooltipText } from './useSidebarTooltip.tsx'

type SidebarItemProps = {
  readonly item: NavItem
  /** Instead of the item's own icon. */
  readonly icon?: IconComponent | undefined
  readonly picture?: ReactNode
  readonly label?: string | undefined
  readonly meta?: ReactNode
  readonly reason?: string | undefined
  readonly signal?: SidebarSignal | undefined
  readonly showCount?: boolean
  readonly ring?: FocusRingState | null
  readonly handlersFor: (text: TooltipText) => TooltipHandlers
  readonly onSelect: () => void
}

const ringReason = ({ sessionType, minutesLeft }: FocusRingState) =>
  sessionType !== 'focus' ? `Break, ${minutesLeft} min left` : `${minutesLeft} min left`

const markText = (signal: SidebarSignal, showCount: boolean): string | null =>
  !showCount ? null : signal.count > 9 ? '9+' : String(signal.count)

/** One row: the icon cell is all that the rail shows of it. */
export const SidebarItem = memo(function SidebarItem({
  item,
  icon: Icon = item.icon,
  picture,
  label = item.label,
  meta,
  reason: ownReason,
  signal,
  showCount = false,
  ring = null,
  handlersFor,
  onSelect,
}: SidebarItemProps) {
  const reason = ring
    ? ringReason(ring)
    : (signal?.reason ?? ownReason ?? (item.soon ? 'Coming soon' : undefined))
  const mark = signal && !ring ? { text: markText(signal, showCount) } : null
  const ringMeta = ring && (ring.sessionType !== 'focus' ? 'Break' : `${ring.minutesLeft} min`)

  return (
    <NavLink
      to={item.to}
      end={item.end === true}
      className={styles.row!}
      data-nav={item.id}
      data-tour={`nav-${item.id}`}
      data-live={ring ? '' : undefined}
      data-session={ring?.sessionType}
      draggable={false}
      onClick={onSelect}
      {...handlersFor({ label, reason, shortcut: item.shortcut })}
    >
      <span className={`centred ${styles.cell}`}>
        {ring && <FocusRing {...ring} />}
        {picture ?? <Icon size={ring ? 15 : 18} />}
        {mark && (
          <span
            className={`centred ${styles.cornerMark}`}
            data-count={mark.text ? '' : undefined}
            aria-hidden
          >
            {mark.text}
          </span>
        )}
      </span>
      <span className={`grow ${styles.label}`}>{label}</span>
      {reason && <span className="visually-hidden">, {reason}</span>}
      {item.soon && (
        <span className={`caption ${styles.soon}`} aria-hidden>
          Soon
        </span>
      )}
      {(ringMeta ?? meta) && (
        <span className={`caption ${styles.meta}`} aria-hidden={ring ? true : undefined}>
          {ringMeta ?? meta}
        </span>
      )}
      {mark && (
        <span className={`centred ${styles.endMark}`} data-count={mark.text ? '' : undefined} aria-hidden>
          {mark.text}
        </span>
      )}
    </NavLink>
  )
})
