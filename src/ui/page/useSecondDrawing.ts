import { useDeferredValue } from 'react'

/**
 * False while a component is drawn for the first time, true right after that is on screen: for what may come a moment
 * later than the rest.
 */
export const useSecondDrawing = (): boolean => useDeferredValue(true, false)
