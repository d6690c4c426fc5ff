/** The theme's accent, for what is marked in a scene. */
export const accentColour = (): string =>
  getComputedStyle(document.documentElement).getPropertyValue('--primary-color').trim() || '#4988c4'
