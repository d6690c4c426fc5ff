import type { BigRock, RockPlacement } from './planLists.ts'

export type LookBack = {
  readonly tasksDone: number
  readonly focusMinutes: number
  readonly stepsDone: number
}

export type WeekPlannerProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly lookBack: LookBack
  readonly candidates: readonly BigRock[]
  readonly placeAll: (rocks: readonly BigRock[]) => readonly RockPlacement[]
  /** Rejects when nothing or not all could be written; a toast has told it. */
  readonly onApply: (placements: readonly RockPlacement[]) => Promise<void>
}

export function WeekPlannerWizard(_props: WeekPlannerProps) {
  return null
}
