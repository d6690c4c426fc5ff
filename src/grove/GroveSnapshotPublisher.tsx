import { useEffect, useRef } from 'react'
import { hourMs } from '@/dates/milliseconds.ts'
import { useGrove } from '@/friends/groveStore.tsx'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useAccountCopy } from '@/store/accountCopy.ts'
import { useNow } from '@/ui/page/useNow.ts'
import { snapshotFieldLabels } from './snapshotFields.ts'
import { groveSnapshot } from './snapshotService.ts'

/** A burst of changes gives one build. */
const restMs = 3000

/** Hands over what friends may see whenever it may have changed; the main process sends it when it is due. */
export function GroveSnapshotPublisher(): null {
  const { available, enabled, me, refresh } = useGrove()
  const { version } = useRewards()
  const { visibility } = useSettings().settings.grove
  const groveSince = me?.createdAt ?? null
  // Neither half of the history nor old ticks of what friends may see must reach them.
  const isCurrent = useAccountCopy() === 'current'
  const isReady = available && enabled && me !== null && isCurrent
  // A new week begins without anybody doing anything.
  const hour = Math.floor(useNow(hourMs).getTime() / hourMs)
  const ticks = JSON.stringify(visibility)
  const accepted = useRef('')

  const shown = useRef(visibility)
  useEffect(() => {
    const before = shown.current
    shown.current = visibility
    if (!snapshotFieldLabels.some(({ key }) => before[key] && !visibility[key])) return
    // What is taken from friends does not wait for the next card, so the last one is no longer what they have.
    accepted.current = ''
    void refresh()
  }, [visibility, refresh])

  useEffect(() => {
    if (!isReady) {
      accepted.current = ''
      return
    }
    const timer = setTimeout(() => {
      void (async () => {
        const data = await groveSnapshot.build({ visibility: JSON.parse(ticks), groveSince })
        const text = JSON.stringify(data)
        if (text !== accepted.current && (await groveSnapshot.publishData(data)).ok) accepted.current = text
      })().catch(() => {
        // The next change tries again.
      })
    }, restMs)
    return () => clearTimeout(timer)
  }, [isReady, version, ticks, groveSince, hour])
  return null
}
