import { useId, useLayoutEffect, useRef } from 'react'
import { leafPath, LeafPaint } from '../logo/logoLeaf.tsx'
import styles from './WelcomeLogo.module.css'

/** Used where a path cannot be measured. */
const guessedLength = 100

function lengthOf(path: SVGGeometryElement): number {
  try {
    return path.getTotalLength() + 2
  } catch {
    return guessedLength
  }
}

/** The leaf of the logo on its ground: lines draw themselves, then the leaf grows. */
export function WelcomeLogo() {
  const drawing = useRef<SVGSVGElement>(null)
  const id = useId()

  useLayoutEffect(() => {
    for (const path of drawing.current?.querySelectorAll<SVGPathElement>('[data-stroke]') ?? [])
      path.style.setProperty('--length', String(lengthOf(path)))
  }, [])

  return (
    <svg
      ref={drawing}
      viewBox="60 100 384 376"
      width={120}
      height={118}
      className={styles.logo}
      aria-hidden
      focusable="false"
    >
      <LeafPaint id={id} veinWidth={26} />
      <path data-stroke="ground" className={styles.ground} d="M72 462H432" />
      <path data-stroke="stem" className={styles.stem} d="M104 460c9-34 21-64 35-92" />
      <g mask={`url(#${id}vein)`}>
        <path className={styles.leaf} d={leafPath} fill={`url(#${id}leaf)`} />
      </g>
    </svg>
  )
}
