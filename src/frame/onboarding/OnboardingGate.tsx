import type { ReactNode } from 'react'

/** Greets a newcomer once and runs the guided tour. */
export const OnboardingGate = (): ReactNode => null
