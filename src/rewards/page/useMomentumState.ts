import { useCallback, useEffect, useRef, useState } from 'react'
import { dayKey } from '@/dates/dates.ts'
import type { AppendedEntry } from '@/rewards/ledger/ledgerEntry.ts'
import { rewardService, type LedgerIntegrity, type RewardsState } from '@/rewards/rewardService.ts'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useNow } from '@/ui/page/useNow.ts'

type Momentum = {
  readonly state: RewardsState | undefined
  /** Undefined while the check runs, and when it failed. */
  readonly integrity: LedgerIntegrity | undefined
  readonly reload: () => Promise<void>
  /** Shows a row that was just written, until the next reading brings it too. */
  readonly add: (entry: AppendedEntry) => void
}

/** Everything that the Momentum page shows, read again after every sync of the rewards. */
export function useMomentumState(): Momentum {
  const { version } = useRewards()
  const today = dayKey(useNow())
  const [state, setState] = useState<RewardsState>()
  const [integrity, setIntegrity] = useState<LedgerIntegrity>()
  const reading = useRef(0)

  const reload = useCallback(async () => {
    const turn = (reading.current += 1)
    const isLatest = () => reading.current === turn
    const next = await rewardService.getState()
    if (!isLatest()) return
    setState(next)
    const checked = await rewardService.verify().catch(() => undefined)
    if (isLatest()) setIntegrity(checked)
  }, [])

  useEffect(() => {
    // What cannot be read now comes with the next sync.
    reload().catch(() => undefined)
    return () => void (reading.current += 1)
  }, [reload, version, today])

  const add = useCallback((entry: AppendedEntry) => {
    // A reading that began before does not know the row.
    reading.current += 1
    setState(
      (current) =>
        current && {
          ...current,
          ledger: [...current.ledger, { ...entry, device_id: null }],
          balance: current.balance + entry.coins,
          xp: current.xp + entry.xp,
        },
    )
  }, [])

  return { state, integrity, reload, add }
}
