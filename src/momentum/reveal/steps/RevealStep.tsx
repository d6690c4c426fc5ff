/*
 * Picks the component that draws the current step by the type of the beat. What a step needs
 * besides its beat is passed on only to that step: the state to the streak, the opening to the
 * badge, all beats to the summary.
 */
import type { RewardsState } from '@/rewards/rewardService.ts'
import type { RevealBeat } from '../planReveal.ts'
import { RevealBadgeStep } from './RevealBadgeStep.tsx'
import { RevealMoreStep } from './RevealMoreStep.tsx'
import { RevealStreakStep } from './RevealStreakStep.tsx'
import { RevealSummaryStep } from './RevealSummaryStep.tsx'
import { RevealXpStep } from './RevealXpStep.tsx'

type RevealStepProps = {
  readonly beat: RevealBeat
  readonly beats: readonly RevealBeat[]
  readonly state: RewardsState
  /** The crate of a badge is open. */
  readonly isOpened: boolean
}

export function RevealStep({ beat, beats, state, isOpened }: RevealStepProps) {
  // Each case narrows the beat to the type its component takes. A type without a case would draw
  // nothing.
  switch (beat.type) {
    case 'streak':
      return <RevealStreakStep beat={beat} state={state} />
    case 'xp':
      return <RevealXpStep beat={beat} />
    case 'badge':
      return <RevealBadgeStep beat={beat} isOpened={isOpened} />
    case 'more':
      return <RevealMoreStep beat={beat} />
    case 'summary':
      return <RevealSummaryStep beats={beats} />
  }
}
