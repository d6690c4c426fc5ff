/** Freezes cover missed days, so that the show-up streak survives them. */
export type StreakFreezes = {
  readonly held: number
  /** Sorted day keys. */
  readonly frozenDays: readonly string[]
  /** Days on which a freeze was earned. */
  readonly earned: readonly string[]
  /** The day up to which gaps have been looked at; absent before the first time. */
  readonly checkedThrough?: string
}

export const defaultFreezes: StreakFreezes = { held: 1, frozenDays: [], earned: [] }

/** The ware's id in the shop and in the ledger. */
export const streakFreezeId = 'streak-freeze'
