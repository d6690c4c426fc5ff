import { useRef, type KeyboardEvent } from 'react'
import { Coffee, Target } from '@/ui/icons/icons.tsx'
import { arrowStep } from '@/ui/controls/radioKeys.ts'
import { timerModes, type SessionType } from '@/timer/timerTypes.ts'
import styles from './SessionTabs.module.css'

const types = Object.keys(timerModes) as SessionType[]

type SessionTabsProps = { readonly current: SessionType; readonly onPick: (type: SessionType) => void }

export function SessionTabs({ current, onPick }: SessionTabsProps) {
  const list = useRef<HTMLDivElement>(null)

  // The arrows only move the focus: picking a type may end a session.
  const move = (event: KeyboardEvent, from: number) => {
    const step = arrowStep(event.key)
    if (step === 0) return
    event.preventDefault()
    const next = (from + step + types.length) % types.length
    list.current?.querySelectorAll<HTMLElement>('[role="tab"]')[next]?.focus()
  }

  return (
    <div ref={list} role="tablist" aria-label="Session type" className={styles.tabs}>
      {types.map((type, index) => {
        const Icon = type === 'focus' ? Target : Coffee
        return (
          <button
            key={type}
            type="button"
            role="tab"
            aria-selected={type === current}
            tabIndex={type === current ? 0 : -1}
            onClick={() => onPick(type)}
            onKeyDown={(event) => move(event, index)}
          >
            <Icon size={16} aria-hidden />
            {timerModes[type].label}
          </button>
        )
      })}
    </div>
  )
}
