import { createStore } from 'zustand/vanilla'
import { createFeature, type FeatureStore } from '@/store/feature.tsx'
import { createTimerEngine } from './timerEngine.ts'
import { sessionLength } from './timerMachine.ts'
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

function createTimerStore(): FeatureStore<TimerValue> {
  const engine = createTimerEngine()
  const shown = (): TimerValue => {
    const { endsAt: _endsAt, startedAt: _startedAt, ownDuration: _own, ...visible } = engine.getState()
    return { ...visible, duration: sessionLength(engine.getState()), ...engine.operations }
  }
  const value = createStore(shown)
  engine.subscribe(() => value.setState(shown(), true))
  return { value, open: engine.run }
}

/** It changes with every second of a session: select what you show. */
export const [TimerProvider, useTimer, useTimerNow] = createFeature(createTimerStore)
