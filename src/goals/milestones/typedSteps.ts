import { lineField } from '@/store/lineField.ts'

/** One field for each goal: whoever looks at another milestone may have chosen it for the step that is being typed. */
export const useNewStep = lineField()
