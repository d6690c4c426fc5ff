import { useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { tryFocus } from '@/ui/dialogs/focusable.ts'
import { comesByItself } from '@/ui/dialogs/secondPress.ts'
import { useOverlay } from '@/ui/dialogs/useOverlay.ts'
import styles from './SessionEnd.module.css'
import { SessionEndBody } from './SessionEndBody.tsx'
import { useTimer } from '@/timer/timerStore.tsx'
import { useNextSteps } from './useNextSteps.ts'

export const sessionEndFoldMs = 600_000

/** Calls `fold` after ten minutes in front of the user without any input; never while the window is out of sight. */
function useFoldWhenIdle(fold: () => void): void {
  const onIdle = useEffectEvent(fold)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const restart = () => {
      clearTimeout(timer)
      if (document.visibilityState === 'visible' && document.hasFocus()) {
        timer = setTimeout(() => onIdle(), sessionEndFoldMs)
      }
    }
    const cancel = () => clearTimeout(timer)
    const signs = ['pointerdown', 'keydown', 'mousemove', 'visibilitychange'] as const
    restart()
    for (const sign of signs) document.addEventListener(sign, restart, true)
    window.addEventListener('focus', restart)
    window.addEventListener('blur', cancel)
    return () => {
      cancel()
      for (const sign of signs) document.removeEventListener(sign, restart, true)
      window.removeEventListener('focus', restart)
      window.removeEventListener('blur', cancel)
    }
  }, [])
}

const hasOwnEnter = (target: EventTarget | null) =>
  target instanceof Element && target.closest('button, a, input, textarea, select') !== null

/** The end of a session over whatever screen is open. */
export function SessionEndOverlay({ onFold }: { readonly onFold: () => void }) {
  const { lastSession, sessionType } = useTimer()
  const { doneForNow } = useNextSteps()
  const headingId = useId()
  const card = useRef<HTMLDivElement>(null)
  const primary = useRef<HTMLButtonElement>(null)
  useFoldWhenIdle(onFold)

  const isWaiting = useOverlay(card, {
    comesByItself: true,
    onEscape: doneForNow,
    onKeyFirst({ key, target, shiftKey, ctrlKey, altKey }) {
      if (key !== 'Enter' || shiftKey || ctrlKey || altKey || hasOwnEnter(target)) return false
      primary.current?.click()
      return true
    },
    takeFocus: (box) => tryFocus(primary.current ?? box, { preventScroll: true }),
  })
  // It stays where it came: a press on one of its buttons must not move them.
  const [isAside] = useState(isWaiting)

  return createPortal(
    <div
      ref={comesByItself}
      className={`centred ${styles.backdrop}`}
      data-aside={isAside || undefined}
      data-waiting={isWaiting || undefined}
      onPointerDown={(event) => {
        if (event.target === event.currentTarget) onFold()
      }}
    >
      <div
        ref={card}
        role="dialog"
        aria-modal={!isWaiting}
        aria-labelledby={headingId}
        tabIndex={-1}
        className={styles.overlay}
        data-session={lastSession?.type ?? sessionType}
      >
        <SessionEndBody variant="overlay" primaryRef={primary} headingId={headingId} />
      </div>
    </div>,
    document.body,
  )
}
