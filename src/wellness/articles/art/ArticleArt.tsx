import type { ReactNode } from 'react'
import { bodyDrawings } from './bodyDrawings.tsx'
import { mindDrawings } from './mindDrawings.tsx'

/** Keyed by article id. */
export const articleArtDrawings: Readonly<Record<number, ReactNode>> = { ...bodyDrawings, ...mindDrawings }

/** An article's picture over a cover that its caller paints; `color` is the cover's second colour. */
export function ArticleArt({
  id,
  color = '#2b5f8f',
  className,
}: {
  readonly id: number
  readonly color?: string
  readonly className?: string | undefined
}) {
  return (
    <svg
      viewBox="0 0 400 200"
      preserveAspectRatio="xMidYMid slice"
      color={color}
      pointerEvents="none"
      aria-hidden="true"
      focusable="false"
      className={className}
    >
      <circle cx="60" cy="40" r="90" fill="white" fillOpacity="0.07" />
      <circle cx="370" cy="190" r="110" fill="white" fillOpacity="0.08" />
      <circle cx="180" cy="170" r="40" fill="white" fillOpacity="0.05" />
      {articleArtDrawings[id]}
    </svg>
  )
}
