import { useId, useLayoutEffect, useRef } from 'react'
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
      <defs>
        <linearGradient id={`${id}leaf`} x1="0.85" y1="0.05" x2="0.2" y2="1">
          <stop offset="0" stopColor="var(--secondary-color)" />
          <stop offset="1" stopColor="var(--primary-color)" />
        </linearGradient>
        <mask id={`${id}vein`} maskUnits="userSpaceOnUse" x="0" y="0" width="512" height="512">
          <rect width="512" height="512" fill="white" />
          <path
            d="M118 424c34-92 90-156 160-204"
            fill="none"
            stroke="black"
            strokeWidth="26"
            strokeLinecap="round"
          />
        </mask>
      </defs>
      <path data-stroke="ground" className={styles.ground} d="M72 462H432" />
      <path data-stroke="stem" className={styles.stem} d="M104 460c9-34 21-64 35-92" />
      <g mask={`url(#${id}vein)`}>
        <path
          className={styles.leaf}
          d="M372 118C228 112 132 176 132 286c0 62 42 106 102 106 106 0 150-122 138-274Z"
          fill={`url(#${id}leaf)`}
        />
      </g>
    </svg>
  )
}
