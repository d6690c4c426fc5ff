import { Button } from '@/ui/controls/Button.tsx'
import { comesByItself } from '@/ui/dialogs/secondPress.ts'
import { Check, Coffee } from '@/ui/icons/icons.tsx'
import { EndRing } from './EndRing.tsx'
import styles from './MiniSessionEnd.module.css'
import type { SessionType } from '@/timer/timerTypes.ts'

export type MiniSessionEndProps = {
  readonly minutes: number
  readonly type?: SessionType
  readonly interrupted?: boolean
  readonly onBreak?: (() => void) | undefined
  readonly onFocus?: (() => void) | undefined
  readonly onOpen: () => void
}

export function MiniSessionEnd({
  minutes,
  type = 'focus',
  interrupted = false,
  onBreak,
  onFocus,
  onOpen,
}: MiniSessionEndProps) {
  const isFocus = type === 'focus'
  const focused = `${Math.max(0, Math.round(minutes))} min ${interrupted ? 'of focus' : 'done'}`
  const next = isFocus
    ? onBreak && { label: 'Take a break', run: onBreak }
    : onFocus && { label: 'Start focusing', run: onFocus }
  return (
    <div className={`column ${styles.end}`} role="status" data-session={type}>
      <EndRing small icon={isFocus ? Check : Coffee} />
      <p className={styles.title}>{isFocus ? focused : "Break's over"}</p>
      <div ref={interrupted ? undefined : comesByItself} className={styles.actions}>
        {next && (
          <Button variant="primary" onClick={next.run}>
            {next.label}
          </Button>
        )}
        <Button variant={next ? 'quiet' : 'primary'} onClick={onOpen}>
          Open app
        </Button>
      </div>
    </div>
  )
}
