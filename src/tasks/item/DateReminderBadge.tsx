/*
 * Shows a small calendar button for a date reminder. A click goes straight to picking new dates,
 * while a right-click opens a menu that offers the same and a snooze. The anchor is the only
 * state: the menu is open as long as it is set.
 */
import { useState } from 'react'
import { ActionMenu, type Anchor } from '@/ui/menus/ActionMenu.tsx'
import { BellOff, CalendarClock } from '@/ui/icons/icons.tsx'
import styles from './DateReminderBadge.module.css'

export function DateReminderBadge({
  label,
  onReschedule,
  onSnooze,
}: {
  readonly label: string
  readonly onReschedule: () => void
  readonly onSnooze: () => void
}) {
  const [anchor, setAnchor] = useState<Anchor | null>(null)
  return (
    <>
      <button
        type="button"
        className={`centred ${styles.badge}`}
        title="Pick new dates (right-click for Not now)"
        aria-label={label}
        onClick={onReschedule}
        onContextMenu={(event) => {
          // Keeps the browser's own menu from opening.
          event.preventDefault()
          // Elements around the badge may handle a right-click too, and would react to this one.
          event.stopPropagation()
          setAnchor({ rect: event.currentTarget.getBoundingClientRect() })
        }}
      >
        <CalendarClock size={13} />
      </button>
      {anchor && (
        <ActionMenu
          label="Date reminder"
          anchor={anchor}
          items={[
            { label: 'Pick new dates', icon: CalendarClock, onSelect: onReschedule },
            { label: 'Not now (until tomorrow)', icon: BellOff, onSelect: onSnooze },
          ]}
          onClose={() => setAnchor(null)}
        />
      )}
    </>
  )
}
