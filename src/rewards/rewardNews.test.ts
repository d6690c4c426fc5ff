/*
 * Checks the sentences that a reconcile result is turned into, and their order. The table names a
 * case, the parts of the result that matter to it and the texts expected. The rest is filled in
 * from an empty result, and no toast is shown or sound played here.
 */
import { expect, test } from 'vitest'
import { badges } from './badges/badges.ts'
import type { AppendedEntry, LedgerSource } from './ledger/ledgerEntry.ts'
import type { ReconcileResult } from './reconcile/reconcileService.ts'
import { newsOf } from './rewardNews.ts'

/**
 * Carries just the three fields that the news reads; the cast stands in for the rest of a ledger
 * row.
 */
const row = (source: LedgerSource, coins: number, note = '') => ({ source, coins, note }) as AppendedEntry
const nothing: ReconcileResult = {
  added: [],
  freezesUsed: [],
  freezesEarned: [],
  welcomeBack: null,
  badges: [],
}

// With several earnings the source is dropped: 4 + 3 gives "+7 coins", and the badge row counts
// neither as coins nor as an earning. In the comeback the restart row is left out of the sum too,
// as its 8 coins are told by the welcome.
test.each<[string, Partial<ReconcileResult>, readonly string[]]>([
  ['a task', { added: [row('task', 4)] }, ['+4 coins for a task']],
  ['a find', { added: [row('lucky', 3)] }, ['+3 coins for a lucky find!']],
  ['several', { added: [row('task', 4), row('lucky', 3), row('badge', 0)] }, ['+7 coins']],
  ['undone work', { added: [row('reverse', -4)] }, []],
  [
    'work beyond the limit',
    { added: [row('task', 0, 'Daily limit reached')] },
    ['Daily coin limit reached. Your work still counts for XP and badges.'],
  ],
  [
    'a comeback',
    {
      added: [row('habit', 3), row('restart', 8)],
      badges: badges.filter(({ id }) => id === 'comeback'),
      welcomeBack: { away: 4, coins: 8 },
      freezesUsed: ['2026-05-01', '2026-05-02'],
      freezesEarned: ['2026-05-03'],
    },
    [
      '+3 coins for a check-in',
      'Badge unlocked: Welcome Back',
      'Welcome back! +8 coins to restart.',
      'A streak freeze covered 2 missed days. Your streak is safe.',
      'You earned a streak freeze for 7 days in a row.',
    ],
  ],
])('what the user hears of %s', (_name, result, texts) => {
  // Compares texts alone, in order; the type and badge of a piece of news are not checked.
  expect(newsOf({ ...nothing, ...result }).map(({ text }) => text)).toEqual(texts)
})
