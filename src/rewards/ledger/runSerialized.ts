import { createTurns } from '@/store/turns.ts'

/**
 * Whoever writes the ledger waits here for its turn, so that no two of them build on the same last row or spend the
 * same coins.
 */
export const runSerialized = createTurns()
