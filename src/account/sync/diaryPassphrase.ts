import { isRecord } from '@/platform/index.ts'
import { metaValue, useMetaValue } from '@/store/metaValue.ts'
import { oneOf } from '@/store/parsers.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { useAccount } from '../accountStore.tsx'

/** Whether the account's diary has a passphrase, as the cloud tells every PC. */
export const hasPassphrase = metaValue(
  'diary_sync_params',
  (stored) => isRecord(stored) && Boolean(stored.salt),
)

type Step = 'set' | 'enter' | null

/** The step that the user does not want to take on this PC. They hear no more of it. */
export const declinedStep = storedValue<Step>({
  key: 'diary-sync-declined',
  fallback: null,
  parse: oneOf(null, 'set', 'enter'),
  personal: true,
})

/** What the diary waits for before it syncs here. After each sign-in that is its passphrase. */
export function useMissingPassphrase(): Step {
  const { diary, copy } = useAccount().syncStatus
  const isThere = useMetaValue(hasPassphrase)
  const [declined] = useStored(declinedStep)
  // Until the account has been heard, nobody knows whether there is one.
  if (diary !== 'needsPassphrase' || (!isThere && copy === 'downloading')) return null
  const step = isThere ? 'enter' : 'set'
  return step === declined ? null : step
}
