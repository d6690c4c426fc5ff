import { createStore } from 'zustand/vanilla'
import { createFeature, type FeatureStore } from '@/store/feature.tsx'
import { createTimerEngine } from './timer/timerEngine.ts'
import type { TimerValue } from './timer/timerTypes.ts'

export type {
  LastSession,
  LinkedTask,
  ParkedThought,
  SessionType,
  TimerMode,
  TimerValue,
} from './timer/timerTypes.ts'
export { timerModes } from './timer/timerTypes.ts'

function createTimerStore(): FeatureStore<TimerValue> {
  const engine = createTimerEngine()
  const shown = (): TimerValue => {
    const { endsAt: _endsAt, startedAt: _startedAt, ...visible } = engine.getState()
    return { ...visible, ...engine.operations }
  }
  const value = createStore(shown)
  engine.subscribe(() => value.setState(shown(), true))
  return { value, open: engine.run }
}

/** It changes with every second of a session: select what you show. */
export const [TimerProvider, useTimer] = createFeature(createTimerStore)
