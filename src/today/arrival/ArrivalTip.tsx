import { useState } from 'react'
import { Lightbulb } from '@/ui/icons/icons.tsx'
import { tipOfTheDay } from '../focusTips.ts'
import styles from './ArrivalScreen.module.css'

export function ArrivalTip() {
  const [tip] = useState(() => tipOfTheDay())
  return (
    <p className={styles.tip}>
      <span className="inline caption">
        <Lightbulb size={14} /> Today&apos;s one rule
      </span>
      {tip}
    </p>
  )
}
