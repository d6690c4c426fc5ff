import { useEffect, useRef } from 'react'
import { cleanName } from '@bridge/groveRules.ts'
import type { SyncStatus } from '@bridge/status.ts'
import { useAccount } from '@/account/accountStore.tsx'
import { groveAvatarFor } from '@/friends/groveAvatar.ts'
import { useGrove } from '@/friends/groveStore.tsx'
import { onSyncApplied } from '@/platform/syncApi.ts'
import { useProfile } from '@/settings/profile.tsx'
import { textList } from '@/store/parsers.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'

/** The card, and the profile's name and face when this PC last had the two in step. */
const lastInStep = storedValue<readonly string[]>({
  key: 'grove-card-profile',
  personal: true,
  fallback: [],
  parse: textList,
})

/** Before that, the profile here may be empty, older than the account's, or another account's. */
const hasHeardAccount = ({ copy, state, needsDecision }: SyncStatus): boolean =>
  copy === 'current' && !needsDecision && (state === 'synced' || state === 'error')

/**
 * Carries a change of the profile's name or picture to the Grove card. Only a change: the card may have been started
 * under another name than the profile's, and keeps it until then.
 */
export function useCardFollowsProfile(): void {
  const { me, saveMe } = useGrove()
  const { syncStatus } = useAccount()
  const { profile } = useProfile()
  const [known, setKnown] = useStored(lastInStep)
  const isSending = useRef(false)
  /** A removal of this PC's data empties the profile a moment before the account leaves. */
  const isRemoved = useRef(false)
  useEffect(() => onSyncApplied((tables) => void (isRemoved.current ||= tables.includes('*'))), [])

  // What could not be sent is tried again with the next status of sync.
  useEffect(() => {
    if (!hasHeardAccount(syncStatus)) isRemoved.current = false
    if (!me || !hasHeardAccount(syncStatus) || isRemoved.current || isSending.current) return
    const card = `${me.userId} ${me.createdAt}`
    const name = cleanName(profile.name)
    const face = groveAvatarFor(profile) ?? ''
    const [knownCard, knownName, knownFace] = known
    if (card !== knownCard) return void setKnown([card, name, face])
    if (name === knownName && face === knownFace) return

    const displayName = name === knownName ? '' : name
    const avatar = groveAvatarFor({ photo: profile.photo, name: displayName || me.displayName })
    isSending.current = true
    void saveMe({ ...(displayName && { displayName }), avatar }).then(({ ok }) => {
      isSending.current = false
      if (ok) setKnown([card, name, face])
    })
  }, [me, syncStatus, profile, known, setKnown, saveMe])
}
