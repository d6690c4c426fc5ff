import { useEffect, useState } from 'react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { X } from '@/ui/icons/icons.tsx'
import styles from './GardenNote.module.css'

const afterMs = 900_000

/** After a quarter of an hour the garden sends its visitor back to the day. */
export function GardenNote() {
  const [isShown, setIsShown] = useState(false)
  useEffect(() => {
    const timer = window.setTimeout(() => setIsShown(true), afterMs)
    return () => window.clearTimeout(timer)
  }, [])
  if (!isShown) return null
  return (
    <div role="status" className={`row ${styles.note}`}>
      Your garden's happy. Ready to get back to your day?
      <IconButton size="sm" icon={X} label="Dismiss" onClick={() => setIsShown(false)} />
    </div>
  )
}
