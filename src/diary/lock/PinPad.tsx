import { useEffect, useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { topLayer } from '@/ui/dialogs/dialogLayers.ts'
import { Delete } from '@/ui/icons/icons.tsx'
import { isTypingTarget } from '@/ui/page/typingTarget.ts'
import { useLatest } from '@/ui/page/useLatest.ts'
import styles from './LockScreen.module.css'
import { isPin, pinDigits } from './pin.ts'
import { useAttempt } from './useAttempt.ts'

const digits = ['1', '2', '3', '4', '5', '6', '7', '8', '9']

/** Takes digits from its keys and, while nothing else wants them, from the keyboard. */
export function PinPad({ onUnlock }: { readonly onUnlock: (pin: string) => Promise<boolean> }) {
  const [pin, setPin] = useState('')
  const { attempt, busy, error, clearError } = useAttempt()

  const type = (digit: string) => {
    clearError()
    setPin((typed) => pinDigits(typed + digit))
  }
  const remove = () => setPin((typed) => typed.slice(0, -1))
  const open = () => {
    if (!isPin(pin)) return
    void attempt(async () => {
      try {
        return (await onUnlock(pin)) ? undefined : "That PIN didn't work. Try again."
      } finally {
        setPin('')
      }
    })
  }

  const latest = useLatest({ type, remove, open })
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      const { key, target } = event
      if (event.defaultPrevented || event.ctrlKey || event.altKey || event.metaKey) return
      if (isTypingTarget(target) || topLayer()) return
      // The other button of this screen keeps its Enter; a link in the sidebar that led here does not.
      const isElsewhere = target instanceof Element && target.closest('main :is(button, a):not([data-pad] *)')
      if (/^\d$/.test(key)) latest.current.type(key)
      else if (key === 'Backspace') latest.current.remove()
      else if (key === 'Enter' && !isElsewhere) latest.current.open()
      else return
      event.preventDefault()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [latest])

  return (
    <>
      <div className={styles.dots} role="img" aria-label={`${pin.length} digits entered`}>
        {Array.from({ length: Math.max(4, pin.length) }, (_, index) => (
          <span key={index} data-filled={index < pin.length || undefined} />
        ))}
      </div>
      <p className={styles.error} role="alert">
        {error}
      </p>
      <div className={styles.pad} data-pad>
        {digits.map((digit) => (
          <button key={digit} type="button" className={`centred ${styles.key}`} onClick={() => type(digit)}>
            {digit}
          </button>
        ))}
        <button type="button" className={`centred ${styles.key}`} aria-label="Delete" onClick={remove}>
          <Delete size={20} />
        </button>
        <button type="button" className={`centred ${styles.key}`} onClick={() => type('0')}>
          0
        </button>
        <Button variant="primary" className={styles.open} disabled={!isPin(pin) || busy} onClick={open}>
          {busy ? '…' : 'Open'}
        </Button>
      </div>
    </>
  )
}
