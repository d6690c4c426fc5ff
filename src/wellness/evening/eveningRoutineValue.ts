import { storedValue } from '@/store/storedValue.ts'
import { readEveningRoutine, type EveningRoutineState } from './eveningRoutine.ts'

/** The last evening with a routine; `eveningRoutineFor` makes it tonight's. */
export const eveningRoutineValue = storedValue<EveningRoutineState | null>({
  key: 'evening_routine',
  fallback: null,
  parse: readEveningRoutine,
  follows: true,
})
