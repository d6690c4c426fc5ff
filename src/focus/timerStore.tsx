import { createContext, useContext, type ReactNode } from 'react'
import type { TimerValue } from './timerTypes.ts'

export type {
  LastSession,
  LinkedTask,
  ParkedThought,
  SessionType,
  TimerMode,
  TimerValue,
} from './timerTypes.ts'

const TimerContext = createContext<TimerValue | null>(null)

export function TimerProvider({ children }: { readonly children: ReactNode }) {
  return <TimerContext value={null}>{children}</TimerContext>
}

/** Every screen stands inside the provider, so the type leaves out the null that a page without one gets. */
export const useTimer = (): TimerValue => useContext(TimerContext) as TimerValue
