import { flag } from '@/store/parsers.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Lock, ShieldCheck, X } from '@/ui/icons/icons.tsx'
import { SyncedPinForm } from '../lock/SyncedPinForm.tsx'
import styles from './Banners.module.css'
import { SyncNowButton, type OtherPin, type SyncNow } from './Panels.tsx'

const protectHidden = storedValue({ key: 'diary_protect_hidden', fallback: false, parse: flag })

type BannersProps = SyncNow & {
  /** Protected entries have come from another PC, but not yet the vault that opens them. */
  readonly hasOrphans: boolean
  readonly hasVault: boolean
  readonly otherPin: OtherPin
  readonly onAdopt: (pin: string) => Promise<boolean>
  readonly onProtect: () => void
}

export function Banners({ hasOrphans, hasVault, otherPin, onAdopt, onProtect, ...sync }: BannersProps) {
  const [isHidden, setHidden] = useStored(protectHidden)
  return (
    <>
      {hasOrphans && (
        <aside className={styles.banner}>
          <Lock size={18} />
          <p>Some entries were locked on another device. Their key hasn&apos;t arrived yet.</p>
          <SyncNowButton {...sync} />
        </aside>
      )}
      {otherPin !== 'none' && (
        <aside className={styles.banner}>
          <Lock size={18} />
          <div>
            <h3>
              {otherPin === 'offer'
                ? 'Your other PC uses a different diary PIN'
                : 'Some entries use another diary PIN'}
            </h3>
            {otherPin === 'offer' && (
              <p>Enter it to open its entries here. Your entries on this PC are re-locked with it.</p>
            )}
            <SyncedPinForm onAdopt={onAdopt} />
          </div>
        </aside>
      )}
      {!hasVault && !hasOrphans && !isHidden && (
        <aside className={styles.banner}>
          <ShieldCheck size={18} />
          <p>Make it truly private: lock your diary with a PIN and encrypt your entries.</p>
          <Button size="sm" onClick={onProtect}>
            Protect
          </Button>
          <IconButton size="sm" icon={X} label="Hide" onClick={() => setHidden(true)} />
        </aside>
      )}
    </>
  )
}
