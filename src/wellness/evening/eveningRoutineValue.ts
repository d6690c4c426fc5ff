import { storedValue } from '@/store/storedValue.ts'
import {
  readEveningDraft,
  readEveningRoutine,
  type EveningDraft,
  type EveningRoutineState,
} from './eveningRoutine.ts'

/** The last evening with a routine; `eveningRoutineFor` makes it tonight's. */
export const eveningRoutineValue = storedValue<EveningRoutineState | null>({
  key: 'evening_routine',
  fallback: null,
  parse: readEveningRoutine,
  follows: true,
})

/** On disk, because the lines are written last thing at night. `waitingDraft` says how long they hold. */
export const eveningDraft = storedValue<EveningDraft | null>({
  key: 'evening_unsaved',
  personal: true,
  fallback: null,
  parse: readEveningDraft,
})
