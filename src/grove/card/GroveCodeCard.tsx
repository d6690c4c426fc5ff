import { useNavigate } from 'react-router-dom'
import type { GroveCard } from '@bridge/status.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Check, Copy, EyeOff, RefreshCw } from '@/ui/icons/icons.tsx'
import styles from './card.module.css'

type GroveCodeCardProps = {
  readonly me: Pick<GroveCard, 'codeText' | 'findable'>
  readonly busy: boolean
  /** For a moment after it was copied. */
  readonly copied: boolean
  readonly onCopy: () => void
  readonly onRotate: () => void
}

/** A pause leaves the card so, also once Grove is back on. */
function NotFindable() {
  const navigate = useNavigate()
  return (
    <div role="status" className={`row ${styles.unfound}`}>
      <EyeOff size={16} />
      <span className="grow">Your card can&apos;t be found: this code finds no one for now.</span>
      <Button size="sm" onClick={() => void navigate('/settings?row=grove-findable')}>
        Change in Settings
      </Button>
    </div>
  )
}

/** The code by which friends find me. */
export const GroveCodeCard = ({
  me: { codeText, findable },
  busy,
  copied,
  onCopy,
  onRotate,
}: GroveCodeCardProps) => (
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
    {findable ? (
      <p>Share it so a friend can ask to grow with you. Rotate it any time; the old one stops working.</p>
    ) : (
      <NotFindable />
    )}
  </div>
)
