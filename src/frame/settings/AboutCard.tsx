/*
 * Shows the product's name and description with the version, which is fetched once after the first
 * drawing.
 */
import { useEffect, useState } from 'react'
import { getAppVersion } from '@/platform/index.ts'
import styles from './AboutCard.module.css'

export function AboutCard() {
  const [version, setVersion] = useState<string | null>(null)
  useEffect(() => {
    // Until the answer comes, and also when the lookup fails or gives null, `version` is empty and
    // the card reads "Web preview".
    void getAppVersion().then(setVersion, () => {})
  }, [])
  return (
    <div className={styles.card}>
      <p className={styles.product}>
        <span className={styles.name}>Pellmora</span>
        <span className={styles.version}>{version ? `Version ${version}` : 'Web preview'}</span>
      </p>
      <p>
        A focused place for your tasks, goals, habits, notes and calm. It works offline and keeps your data on
        your computer.
      </p>
    </div>
  )
}
