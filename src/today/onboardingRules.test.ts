import { expect, test } from 'vitest'
import {
  hasAnyUsage,
  isExistingUnwelcomed,
  shouldShowWelcome,
  type OnboardingState,
} from './onboardingStore.ts'

const welcomed: OnboardingState = { welcomed: '2026-03-09', tour: null }

test.each([
  [null, {}, 'welcome'],
  [null, { tasks: 0, notes: 0 }, 'welcome'],
  [null, { tasks: 0, notes: 1 }, 'offer the tour'],
  [welcomed, {}, 'nothing'],
  [welcomed, { tasks: 3 }, 'nothing'],
] as const)('with %j and %j: %s', (meta, counts, greeting) => {
  const state = { meta, existing: hasAnyUsage(counts) }
  const answer = shouldShowWelcome(state)
    ? 'welcome'
    : isExistingUnwelcomed(state)
      ? 'offer the tour'
      : 'nothing'
  expect(answer).toBe(greeting)
})
