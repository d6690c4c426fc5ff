import type { RewardLedgerEntry } from '@/rewards/ledger/ledgerEntry.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { X } from '@/ui/icons/icons.tsx'
import styles from './WelcomeBackCard.module.css'

type WelcomeBackCardProps = {
  readonly entry: Pick<RewardLedgerEntry, 'coins'>
  readonly onClose: () => void
}

export const WelcomeBackCard = ({ entry, onClose }: WelcomeBackCardProps) => (
  <div role="status" className={`row ${styles.card}`}>
    <EmojiIcon e="🌅" size={28} />
    <p>
      <b>Welcome back.</b>{' '}
      <span>
        Breaks happen to everyone. What matters is starting again, and you just did. Here are {entry.coins}{' '}
        coins to restart.
      </span>
    </p>
    <IconButton icon={X} label="Dismiss" onClick={onClose} />
  </div>
)
