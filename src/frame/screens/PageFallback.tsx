import { useEffect, useState } from 'react'
import styles from './PageFallback.module.css'

/** A screen that loads at once never flashes a word: the placeholder waits before it shows. */
const patience = 250

export function PageFallback() {
  const [late, setLate] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), patience)
    return () => clearTimeout(timer)
  }, [])
  return late ? (
    <p role="status" className={styles.loading}>
      Loading…
    </p>
  ) : null
}
