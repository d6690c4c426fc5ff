import {
  createContext,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
  type ReactNode,
} from 'react'
import { createTimerEngine } from './timerEngine.ts'
import type { TimerValue } from './timerTypes.ts'

export type {
  LastSession,
  LinkedTask,
  ParkedThought,
  SessionType,
  TimerMode,
  TimerValue,
} from './timerTypes.ts'
export { timerModes } from './timerTypes.ts'

const TimerContext = createContext<TimerValue | null>(null)

export function TimerProvider({ children }: { readonly children: ReactNode }) {
  const [engine] = useState(createTimerEngine)
  const state = useSyncExternalStore(engine.subscribe, engine.getState)
  useEffect(() => engine.run(), [engine])

  const value = useMemo((): TimerValue => {
    const { endsAt: _endsAt, startedAt: _startedAt, ...visible } = state
    return { ...visible, ...engine.operations }
  }, [state, engine])
  return <TimerContext value={value}>{children}</TimerContext>
}

/** Every screen stands inside the provider, so the type leaves out the null that a page without one gets. */
export const useTimer = (): TimerValue => useContext(TimerContext) as TimerValue
