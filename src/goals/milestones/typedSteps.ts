import { windowState } from '@/store/windowState.ts'

/** New steps that are being typed, by goal: whoever looks at another milestone may have chosen it for the step. */
export const useTypedSteps = windowState<Readonly<Record<string, string>>>({})
