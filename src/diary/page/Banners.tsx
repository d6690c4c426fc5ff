import { useAccount } from '@/account/accountStore.tsx'
import { declinedStep, useMissingPassphrase } from '@/account/sync/diaryPassphrase.ts'
import { flag } from '@/store/parsers.ts'
import { useMetaValue } from '@/store/metaValue.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { CloudOff, KeyRound, Lock, ShieldCheck, X } from '@/ui/icons/icons.tsx'
import { unkeptCode } from '../lock/unkeptCode.ts'
import { SyncedPinForm } from '../lock/SyncedPinForm.tsx'
import type { DiaryVault } from '../vaultRowService.ts'
import styles from './Banners.module.css'
import { SyncNowButton, type OtherPin, type SyncNow } from './Panels.tsx'

const protectHidden = storedValue({ key: 'diary_protect_hidden', fallback: false, parse: flag })

type BannersProps = SyncNow & {
  /** Protected entries have come from another PC, but not yet the vault that opens them. */
  readonly hasOrphans: boolean
  readonly vault: DiaryVault | null
  readonly otherPin: OtherPin
  readonly onAdopt: (pin: string) => Promise<boolean>
  readonly onProtect: () => void
  readonly onPrivacy: () => void
}

export function Banners({
  hasOrphans,
  vault,
  otherPin,
  onAdopt,
  onProtect,
  onPrivacy,
  ...sync
}: BannersProps) {
  const [isHidden, setHidden] = useStored(protectHidden)
  const codeOf = useMetaValue(unkeptCode)
  const missing = useMissingPassphrase()
  const { goToSyncSettings } = useAccount()
  return (
    <>
      {vault && codeOf === vault.salt_rec && (
        <aside className={`row ${styles.banner}`}>
          <KeyRound size={18} />
          <p>
            Your diary has a PIN, but its recovery code was never saved. Turn protection off and on again to
            get a new one.
          </p>
          <Button size="sm" onClick={onPrivacy}>
            Privacy settings
          </Button>
          <Button size="sm" variant="quiet" onClick={() => void unkeptCode.change(() => '')}>
            I have the code
          </Button>
        </aside>
      )}
      {missing && (
        <aside className={`row ${styles.banner}`}>
          <CloudOff size={18} />
          <p>Your diary needs {missing === 'enter' ? 'its' : 'a'} passphrase to sync.</p>
          <Button size="sm" onClick={() => goToSyncSettings('diary-sync')}>
            {missing === 'enter' ? 'Enter passphrase' : 'Set a passphrase'}
          </Button>
          <IconButton size="sm" icon={X} label="Hide" onClick={() => declinedStep.set(missing)} />
        </aside>
      )}
      {hasOrphans && (
        <aside className={`row ${styles.banner}`}>
          <Lock size={18} />
          <p>Some entries were locked on another device. Their key hasn&apos;t arrived yet.</p>
          <SyncNowButton {...sync} />
        </aside>
      )}
      {otherPin !== 'none' && (
        <aside className={`row ${styles.banner}`}>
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
      {!vault && !hasOrphans && !isHidden && (
        <aside className={`row ${styles.banner}`}>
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
