/**
 * The tones of the covers. Light falls from the upper left: `lit` faces it, `soft` turns away, `faint` lies behind.
 * Accents and shades are `currentColor`, the darker end of the cover's gradient, so they read only on white.
 */
export const lit = { fill: 'white', fillOpacity: 0.95 }
export const soft = { fill: 'white', fillOpacity: 0.62 }
export const faint = { fill: 'white', fillOpacity: 0.3 }
export const accent = { fill: 'currentColor' }
export const shade = { fill: 'currentColor', fillOpacity: 0.2 }

/** A shiny body, and the gleam on it. */
export const glossy = { fill: 'white', fillOpacity: 0.82 }
const round = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const
export const litLine = { ...round, stroke: 'white', strokeOpacity: 0.95 }
export const gleam = { ...round, stroke: 'white' }
export const softLine = { ...round, stroke: 'white', strokeOpacity: 0.55 }
export const accentLine = { ...round, stroke: 'currentColor' }
export const shadeLine = { ...accentLine, strokeOpacity: 0.3 }

export const lettering = {
  fill: 'currentColor',
  fontFamily: 'inherit',
  fontWeight: 800,
  textAnchor: 'middle',
} as const
