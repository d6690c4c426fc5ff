import { expect, onTestFinished, test, vi } from 'vitest'
import {
  hasAnyUsage,
  isExistingUnwelcomed,
  onboardingStore,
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

test('a change of the welcome is announced with what is stored now', async () => {
  const page = new EventTarget()
  vi.stubGlobal('window', page)
  onTestFinished(() => void vi.unstubAllGlobals())
  const heard: unknown[] = []
  page.addEventListener('pellmora:onboarding-changed', (event) => heard.push((event as CustomEvent).detail))
  await onboardingStore.update({ welcomed: '2026-03-09' })
  await onboardingStore.update({ tour: 'done' })
  expect(heard).toEqual([
    { welcomed: '2026-03-09', tour: null },
    { welcomed: '2026-03-09', tour: 'done' },
  ])
})
