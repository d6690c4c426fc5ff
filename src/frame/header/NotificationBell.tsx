import { useEffect, useRef, useState } from 'react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Bell, BellOff } from '@/ui/icons/icons.tsx'
import { BellPanel } from './BellPanel.tsx'
import styles from './NotificationBell.module.css'
import type { Notifications } from './notifications.ts'
import { useHeaderPanel } from './useHeaderPanel.ts'

const ringTime = 900

/** True for a moment whenever more is waiting than before; never in calm hours. */
function useRinging(count: number, calm: boolean): boolean {
  const [ringing, setRinging] = useState(false)
  const seen = useRef(count)
  const isCalm = useRef(calm)
  useEffect(() => {
    isCalm.current = calm
  })
  useEffect(() => {
    const grew = count > seen.current
    seen.current = count
    if (!grew || isCalm.current) return
    setRinging(true)
    const timer = setTimeout(() => setRinging(false), ringTime)
    return () => {
      clearTimeout(timer)
      setRinging(false)
    }
  }, [count])
  return ringing
}

export function NotificationBell(notifications: Notifications) {
  const { tasks, grove, messages, enabled, calm } = notifications
  const { open, setOpen, triggerRef, holder } = useHeaderPanel()
  const count = tasks.length + (grove?.items.length ?? 0) + messages.length
  const ringing = useRinging(count, calm)

  return (
    <div {...holder}>
      <IconButton
        ref={triggerRef}
        label={`Notifications, ${count > 0 ? `${count} waiting` : 'none waiting'}`}
        icon={enabled ? Bell : BellOff}
        tooltip={!open}
        aria-haspopup="dialog"
        aria-expanded={open}
        className={styles.bell}
        data-ringing={ringing || undefined}
        onClick={() => setOpen(!open)}
      >
        {count > 0 && <span className={styles.dot} />}
      </IconButton>
      {open && <BellPanel {...notifications} count={count} onClose={() => setOpen(false)} />}
    </div>
  )
}
