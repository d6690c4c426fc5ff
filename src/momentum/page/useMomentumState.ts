import { useCallback, useEffect, useRef, useState } from 'react'
import { dayKey } from '@/dates/dates.ts'
import type { AppendedEntry } from '@/rewards/ledger/ledgerEntry.ts'
import {
  rewardService,
  type LedgerIntegrity,
  type RewardsGlance,
  type RewardsState,
} from '@/rewards/rewardService.ts'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useNow } from '@/ui/page/useNow.ts'

type Momentum = {
  /** At first what can be told at once; the numbers that need the whole history follow. */
  readonly state: RewardsGlance | RewardsState | undefined
  /** Undefined while the check runs, and when it failed. */
  readonly integrity: LedgerIntegrity | undefined
  readonly reload: () => Promise<void>
  /** Shows a row that was just written, until the next reading brings it too. */
  readonly add: (entry: AppendedEntry) => void
  /** Has the log of so many days at hand, and of those that "Show older" brings next. */
  readonly showDays: (count: number) => void
}

/** What the log shows first, what it shows after one click, and one that tells whether there are more. */
const firstDays = 15

/** Everything that the Momentum page shows, read again after every sync of the rewards. */
export function useMomentumState(): Momentum {
  const { version, refresh } = useRewards()
  const [isSettled, setSettled] = useState(false)
  const today = dayKey(useNow())
  const [state, setState] = useState<Momentum['state']>()
  const [integrity, setIntegrity] = useState<LedgerIntegrity>()
  const [days, setDays] = useState(firstDays)
  const reading = useRef(0)

  const reload = useCallback(async () => {
    const turn = (reading.current += 1)
    const isLatest = () => reading.current === turn
    const next = await rewardService.getState(days)
    if (!isLatest()) return
    setState(next)
    const checked = await rewardService.verify().catch(() => undefined)
    if (isLatest()) setIntegrity(checked)
  }, [days])

  useEffect(() => {
    rewardService.getGlance(firstDays).then(
      (glance) => setState((known) => known ?? glance),
      () => undefined,
    )
  }, [])

  // The day's first work may be a moment old: only once it is paid has the day before got its freeze. The page itself
  // tells what that has brought.
  useEffect(() => void refresh({ quiet: true }).then(() => setSettled(true)), [refresh])

  useEffect(() => {
    if (!isSettled) return
    // What cannot be read now comes with the next sync.
    reload().catch(() => undefined)
    return () => void (reading.current += 1)
  }, [isSettled, reload, version, today])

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
          earnedToday: current.earnedToday + Math.max(0, entry.coins),
        },
    )
  }, [])

  const showDays = useCallback((count: number) => setDays(count + firstDays - 7), [])

  return { state, integrity, reload, add, showDays }
}
