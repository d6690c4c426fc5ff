import type { GroveCard } from '@bridge/status.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Check, Copy, RefreshCw } from '@/ui/icons/icons.tsx'
import styles from './card.module.css'

type GroveCodeCardProps = {
  readonly me: Pick<GroveCard, 'codeText'>
  readonly busy: boolean
  /** For a moment after it was copied. */
  readonly copied: boolean
  readonly onCopy: () => void
  readonly onRotate: () => void
}

/** The code by which friends find me. */
export const GroveCodeCard = ({ me: { codeText }, busy, copied, onCopy, onRotate }: GroveCodeCardProps) => (
  <div className={styles.code}>
    <h2>Your grove code</h2>
    <div className={`row ${styles.codeLine}`}>
      <output aria-label={`Your grove code ${codeText}`.trim()} data-empty={!codeText || undefined}>
        {codeText || 'PEL-····-····'}
      </output>
      <Button size="sm" icon={copied ? Check : Copy} disabled={!codeText} onClick={onCopy}>
        {copied ? 'Copied' : 'Copy'}
      </Button>
      <Button size="sm" variant="quiet" icon={RefreshCw} disabled={!codeText || busy} onClick={onRotate}>
        Rotate
      </Button>
    </div>
    <p>Share it so a friend can ask to grow with you. Rotate it any time; the old one stops working.</p>
  </div>
)
