import { useState } from 'react'
import type { Badge } from '@/rewards/badges/badges.ts'
import { BadgeCollection } from '../collection/BadgeCollection.tsx'
import { BadgeSheet } from '../collection/BadgeSheet.tsx'
import { HowRewardsWork } from '../collection/HowRewardsWork.tsx'
import type { RewardsState } from '@/rewards/rewardService.ts'
import { RewardTimeline } from './shop/RewardTimeline.tsx'

type LowerCardsProps = {
  readonly state: RewardsState
  readonly owned: ReadonlySet<string>
  readonly onBuy: (item: { readonly id: string; readonly name: string }) => void
  readonly busy: boolean
}

export function LowerCards({ state, owned, onBuy, busy }: LowerCardsProps) {
  const { balance, pace, stats, badges, startedAt } = state
  const [openBadge, setOpenBadge] = useState<Badge | null>(null)
  return (
    <>
      <RewardTimeline
        balance={balance}
        pace={pace}
        owned={owned}
        freezes={state.freezes.held}
        onBuy={onBuy}
        busy={busy}
      />
      <BadgeCollection stats={stats} badges={badges} onOpen={setOpenBadge} />
      <HowRewardsWork startedAt={startedAt} />
      {openBadge && (
        <BadgeSheet
          badge={openBadge}
          stats={stats}
          row={badges[openBadge.id]}
          onClose={() => setOpenBadge(null)}
        />
      )}
    </>
  )
}
