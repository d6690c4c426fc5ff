import type { ReactNode } from 'react'
import styles from './Mascot.module.css'

// 64 x 64, cut to a circle by whoever shows it. A pale, a full and a dark tone of the accent; faces, noses and lines in ink,
// 2.5 wide. All have the same eyes and one thing that moves.

type FaceProps = {
  readonly x?: number
  readonly y: number
  readonly apart?: number
  readonly smile?: boolean
}

const Face = ({ x = 32, y, apart = 8, smile = true }: FaceProps) => (
  <>
    <g className={styles.blink}>
      <ellipse cx={x - apart} cy={y} rx="3" ry="3.6" className={styles.ink} />
      <ellipse cx={x + apart} cy={y} rx="3" ry="3.6" className={styles.ink} />
    </g>
    {smile && <path d={`M${x - 3.5} ${y + 5}q3.5 4 7 0`} className={styles.line} />}
  </>
)

const drops = [
  [20, 0],
  [32, 1],
  [44, 2],
] as const

export const mascotArt = {
  cat: (
    <>
      <path
        d="M11 29V13.5c0-4 3.6-5.4 6.4-2.9L25.5 18a35 35 0 0 1 13 0l8.1-7.4c2.8-2.5 6.4-1.1 6.4 2.9V29c3 4 4 7 3.5 11C55 51 45 57 32 57S9 51 7.5 40C7 36 8 33 11 29Z"
        className={styles.body}
      />
      <path d="M15.5 25v-8.5l7 6.2ZM48.5 25v-8.5l-7 6.2Z" className={styles.shade} />
      <Face y={36} apart={10.5} smile={false} />
      <path d="M29.4 41.5h5.2L32 44.6Z" className={styles.ink} />
      <path d="M32 44.5q-1 4-5 3M32 44.5q1 4 5 3" className={styles.line} />
    </>
  ),
  sprout: (
    <>
      <g className={styles.sway}>
        <path d="M32 38V22" className={styles.stem} />
        <path d="M33 25.5C30 13 21 8 8 10.5 10 22 20 28.5 33 25.5Z" className={styles.body} />
        <path d="M31 23C32 10 42 4 56 6.5 55 19 45 26 31 23Z" className={styles.lit} />
      </g>
      <path d="M9 66C8 44 16 34 32 34s24 10 23 32Z" className={styles.shade} />
      <Face y={46} />
    </>
  ),
  moon: (
    <g className={styles.sway}>
      <path d="M39 6.5A26 26 0 1 0 57.5 39 21 21 0 0 1 39 6.5Z" className={styles.body} />
      <path d="M17 33q3.5 3.5 7 0M29 38q3.5 3.5 7 0" className={styles.line} />
      <path d="M20 44q3 2.5 6 1.5" className={styles.line} />
      <path d="M45 15h8l-8 9h8" className={styles.mist} />
    </g>
  ),
  coffee: (
    <>
      <path d="M23 20q-4-4 0-8t0-8M35 20q-4-4 0-8t0-8" className={`${styles.mist} ${styles.rise}`} />
      <path d="M45 32h4.5a7 7 0 0 1 0 14H45" className={styles.handle} />
      <path d="M11 25h36v19c0 8-5 13-13 13H24c-8 0-13-5-13-13Z" className={styles.body} />
      <path d="M11 25h36v5H11Z" className={styles.shade} />
      <Face x={29} y={40} />
    </>
  ),
  blob: (
    <g className={styles.bounce}>
      <path
        d="M32 11c8 0 12 6 16 14 4 9 10 13 10 21 0 8-9 11-26 11S6 54 6 46c0-8 6-12 10-21 4-8 8-14 16-14Z"
        className={styles.body}
      />
      <ellipse cx="23.5" cy="23" rx="5" ry="2.8" transform="rotate(-52 23.5 23)" className={styles.pale} />
      <Face y={39} />
    </g>
  ),
  fox: (
    <>
      <path
        d="M8 12c0-4 4-5.5 6.8-2.8L24.5 19h15l9.7-9.8C52 6.5 56 8 56 12l1.5 22c.3 4-1 6-4 8.5L36 56.5a6 6 0 0 1-8 0L10.5 42.5c-3-2.5-4.3-4.5-4-8.5Z"
        className={styles.body}
      />
      <path
        d="M6.5 36c8-2 17 1 21 8l4.5 6 4.5-6c4-7 13-10 21-8-.2 3-1.5 4.5-4 6.5L36 56.5a6 6 0 0 1-8 0L10.5 42.5C8 40.5 6.7 39 6.5 36Z"
        className={styles.pale}
      />
      <path d="M13 24V15l7 7ZM51 24V15l-7 7Z" className={styles.shade} />
      <Face y={33} apart={10.5} smile={false} />
      <ellipse cx="32" cy="51" rx="4.2" ry="3.4" className={styles.ink} />
    </>
  ),
  owl: (
    <>
      <path
        d="M10 9c7 0 12 2.5 15 5.5a30 30 0 0 1 14 0C42 11.5 47 9 54 9c1.5 0 1.5 1 1 2-2 4-2 6-1 10 5 20-3 37-22 37S5 41 10 21c1-4 1-6-1-10-.5-1-.5-2 1-2Z"
        className={styles.body}
      />
      <path
        d="M8.2 33c8 5 11 12 9.8 20.5C10.5 49 7.5 42 8.2 33ZM55.8 33c-8 5-11 12-9.8 20.5C53.5 49 56.5 42 55.8 33Z"
        className={styles.shade}
      />
      <circle cx="21.5" cy="28" r="10.5" className={styles.pale} />
      <circle cx="42.5" cy="28" r="10.5" className={styles.pale} />
      <Face y={28} apart={9.5} smile={false} />
      <path d="M28.5 34.5h7L32 41.5Z" className={styles.ink} />
    </>
  ),
  whale: (
    <>
      <path d="M24 22v-7M24 15q-1-7-8-6M24 15q1-7 8-6" className={`${styles.mist} ${styles.rise}`} />
      <path
        d="M5 40c0-10 8-16 19-16 14 0 15 11 22 11 4 0 4.5-4 4-8-4-1-7-4-7.5-8.5 5-.5 8 1 10 3.5 2-3 5-4.5 9.5-4-.5 5-3 8-6.5 9.5C57 46 48 56 27 56 13 56 5 50 5 40Z"
        className={styles.body}
      />
      <path d="M6.5 46c8 3.5 24 3.5 34 4.5C37 54 32.5 56 27 56 16 56 9 52 6.5 46Z" className={styles.pale} />
      <g className={styles.blink}>
        <ellipse cx="19" cy="37" rx="3" ry="3.6" className={styles.ink} />
      </g>
      <path d="M9 43q4 2.5 7.5 1" className={styles.line} />
    </>
  ),
  candle: (
    <>
      <g className={styles.flicker}>
        <path d="M32 2.5c5.5 6.5 9 10.5 9 15.5a9 9 0 0 1-18 0c0-5 3.5-9 9-15.5Z" className={styles.body} />
        <path d="M32 12c2.5 3 4 5 4 7.2a4 4 0 0 1-8 0c0-2.2 1.5-4.2 4-7.2Z" className={styles.pale} />
      </g>
      <path d="M32 34v-8" className={styles.line} />
      <path d="M16 66V37a6 6 0 0 1 6-6h20a6 6 0 0 1 6 6v29Z" className={styles.body} />
      <path
        d="M16 37a6 6 0 0 1 6-6h20a6 6 0 0 1 6 6v8a2.8 2.8 0 0 1-5.6 0v-3a2.4 2.4 0 0 0-4.8 0 2.6 2.6 0 0 1-5.2 0 2.4 2.4 0 0 0-4.8 0v2a2.8 2.8 0 0 1-5.6 0v-2a3 3 0 0 0-6 0Z"
        className={styles.pale}
      />
      <Face y={50.5} />
    </>
  ),
  hourglass: (
    <>
      <path
        d="M14 11h36v5c0 9-10 11-10 16s10 7 10 16v5H14v-5c0-9 10-11 10-16S14 25 14 16Z"
        className={styles.pale}
      />
      <path d="M18 19h28c-2 6-11 7-14 13-3-6-12-7-14-13Z" className={styles.body} />
      <path d="M32 30v10" className={`${styles.sand} ${styles.fall}`} />
      <path d="M14 53v-5c0-3 1-5 3-7 4-3 10-4 15-4s11 1 15 4c2 2 3 4 3 7v5Z" className={styles.body} />
      <path d="M13 10h38M13 54h38" className={styles.rim} />
      <Face y={45} smile={false} />
    </>
  ),
  cloud: (
    <>
      {drops.map(([x, step]) => (
        <path
          key={x}
          d={`M${x} 48v6`}
          className={`${styles.mist} ${styles.fall}`}
          style={{ animationDelay: `${step * -0.7}s` }}
        />
      ))}
      <path d="M17 46a12 12 0 0 1-2-23.8A17 17 0 0 1 47.5 20 13 13 0 0 1 47 46Z" className={styles.body} />
      <Face y={31} />
    </>
  ),
  bunny: (
    <g className={styles.hop}>
      <path
        d="M14 7c5-4 11 5 13 17h10C39 12 45 3 50 7c5 4 1 14-3 21a17 17 0 0 1 6 13c0 10-9 16-21 16s-21-6-21-16a17 17 0 0 1 6-13C13 21 9 11 14 7Z"
        className={styles.body}
      />
      <path
        d="M17 11c3 0 5 6 6 13-4-3-8-11-6-13ZM47 11c-3 0-5 6-6 13 4-3 8-11 6-13Z"
        className={styles.shade}
      />
      <Face y={39} apart={10} smile={false} />
      <path d="M29.4 43.5h5.2L32 46.6Z" className={styles.ink} />
      <path d="M32 46.5q-1 3.5-4 3M32 46.5q1 3.5 4 3" className={styles.line} />
    </g>
  ),
} as const satisfies Readonly<Record<string, ReactNode>>
