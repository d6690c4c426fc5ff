import { useMediaQuery } from './useMediaQuery.ts'

const query = '(prefers-reduced-motion: reduce)'

export const useReducedMotion = (): boolean => useMediaQuery(query)

/** For code outside components, such as a drag that ends with a movement. */
export const prefersReducedMotion = (): boolean =>
  typeof window !== 'undefined' && (window.matchMedia?.(query).matches ?? false)
