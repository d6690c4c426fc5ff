/** Asked at the moment of an animation; a component that follows the preference uses `useReducedMotion`. */
export const prefersReducedMotion = (): boolean =>
  typeof window !== 'undefined' && (window.matchMedia?.('(prefers-reduced-motion: reduce)').matches ?? false)
