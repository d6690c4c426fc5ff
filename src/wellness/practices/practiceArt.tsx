/*
 * Holds a drawing for each practice and the component that shows one by its id. The drawings are
 * bare shapes on a shared canvas of 200 by 120; `PracticeCover` supplies the `svg` round them, and
 * the stylesheet gives them colour and line. Later shapes are painted over earlier ones, so their
 * order within a drawing matters.
 */
import type { CSSProperties, ReactNode } from 'react'
import type { PracticeId } from './practices.ts'
import styles from './PracticeCover.module.css'

// White on the practice's colour, 200 x 120, light from the upper left. Lines are 4 wide; what matters most is solid.

const turn = (degrees: number) => `rotate(${degrees} 100 60)`

function DotRows() {
  // Rows shrink from five dots to one, each centred on x = 100 with 22 between dots. Row 0 runs
  // from 100 - 2 * 22 = 56 to 144, and row 1, with four dots, from 67 to 133. Opacity climbs from
  // 0.3 in the first row to 0.3 + 4 * 0.175 = 1 for the single dot at the bottom.
  const dots = Array.from({ length: 5 }, (_, row) =>
    Array.from({ length: 5 - row }, (__, place) => (
      <circle
        key={`${row}-${place}`}
        cx={100 + (place - (4 - row) / 2) * 22}
        cy={38 + row * 18}
        r="5.5"
        opacity={0.3 + row * 0.175}
      />
    )),
  )
  // The rows lie at y = 38 to 110. Moving them up by 14 makes that 24 to 96, which is centred on
  // the canvas middle of 60.
  return (
    <g className={styles.solid} transform="translate(0 -14)">
      {dots}
    </g>
  )
}

/**
 * Typed by `PracticeId`, so a new practice does not compile until it has a drawing here. The
 * petals of `gratitude` are one path turned about the middle in steps of 45 degrees, eight to the
 * full circle, with two styles taking turns. The small circle in `box` has no centre of its own,
 * so without a position from its class it would sit in the upper left corner.
 */
export const practiceArt: Readonly<Record<PracticeId, ReactNode>> = {
  sigh: (
    <>
      <g className={styles.ripples}>
        <circle cx="100" cy="60" r="22" className={styles.veil} />
        <circle cx="100" cy="60" r="37" className={styles.veil} />
        <circle cx="100" cy="60" r="52" className={styles.veil} />
      </g>
      <path d="M34 76C50 76 54 50 68 50C77 50 78 34 89 34C108 34 114 76 158 76" className={styles.line} />
      <circle cx="161" cy="76" r="6.5" className={styles.solid} />
    </>
  ),
  box: (
    <>
      <rect x="62" y="22" width="76" height="76" rx="18" className={styles.soft} />
      <rect x="62" y="22" width="76" height="76" rx="18" className={styles.line} />
      <rect x="84" y="44" width="32" height="32" rx="9" className={styles.half} />
      <circle r="7.5" className={`${styles.solid} ${styles.traveller}`} />
    </>
  ),
  '478': (
    <>
      <circle cx="100" cy="60" r="38" className={styles.veil} />
      <circle cx="100" cy="60" r="53" className={styles.ring} />
      <path
        d="M104 34A27 27 0 1 0 126 74A23 23 0 0 1 104 34Z"
        className={`${styles.solid} ${styles.joined}`}
      />
      <path
        d="M131 31Q132.5 39.5 141 41Q132.5 42.5 131 51Q129.5 42.5 121 41Q129.5 39.5 131 31Z"
        className={styles.solid}
      />
      <path
        d="M51 71Q52 77 58 78Q52 79 51 85Q50 79 44 78Q50 77 51 71Z"
        className={`${styles.solid} ${styles.faint}`}
      />
      <circle cx="63" cy="31" r="3.5" className={`${styles.solid} ${styles.faint}`} />
      <circle cx="147" cy="84" r="3.5" className={`${styles.solid} ${styles.faint}`} />
    </>
  ),
  eyes: (
    <>
      <path d="M40 60Q68 24 100 24T160 60Q132 96 100 96T40 60Z" className={styles.soft} />
      <path d="M40 60Q68 24 100 24T160 60Q132 96 100 96T40 60Z" className={styles.line} />
      <g className={styles.iris}>
        <circle cx="100" cy="60" r="21" className={styles.half} />
        <circle cx="100" cy="60" r="11" className={styles.solid} />
      </g>
    </>
  ),
  stretch: (
    <>
      <circle cx="100" cy="60" r="50" className={styles.soft} />
      <circle cx="100" cy="36" r="10" className={styles.solid} />
      <path d="M72 22C73 44 86 56 100 56S127 44 128 22" className={styles.limb} />
      <path d="M100 58V78M100 78Q90 87 88 102M100 78Q110 87 112 102" className={styles.limb} />
    </>
  ),
  ground: <DotRows />,
  gratitude: (
    <>
      {Array.from({ length: 8 }, (_, petal) => (
        <path
          key={petal}
          d="M100 56C80 42 86 12 100 10C114 12 120 42 100 56Z"
          transform={turn(petal * 45)}
          className={petal % 2 === 0 ? styles.soft : styles.petal}
        />
      ))}
      <circle cx="100" cy="60" r="11" className={styles.solid} />
    </>
  ),
  water: (
    <>
      <path d="M100 16C108 34 132 50 132 74A32 32 0 0 1 68 74C68 50 92 34 100 16Z" className={styles.half} />
      <path d="M100 16C108 34 132 50 132 74A32 32 0 0 1 68 74C68 50 92 34 100 16Z" className={styles.line} />
      <path d="M81 74A19 19 0 0 0 95 92" className={styles.line} />
    </>
  ),
  walk: (
    <>
      <path d="M48 104H152" className={`${styles.line} ${styles.faint}`} />
      <circle cx="105" cy="25" r="9.5" className={styles.solid} />
      <path d="M102 43L97 70" className={styles.limb} />
      <path d="M102 45Q88 48 82 62M102 45Q110 58 123 58" className={styles.limb} />
      <path d="M97 70Q112 80 114 100M97 70Q92 88 76 98" className={styles.limb} />
    </>
  ),
}

/** The drawing of a practice, filling its box. It moves a little while the button round it is pointed at. */
export function PracticeCover({ id, style }: { readonly id: string; readonly style?: CSSProperties }) {
  // The id is a plain string, and an unknown one gets the drawing of `sigh`. `Object.hasOwn` keeps
  // inherited names such as 'toString' from passing as practices.
  const art = Object.hasOwn(practiceArt, id) ? practiceArt[id as PracticeId] : practiceArt.sigh
  // `slice` fills the box and cuts off what sticks out. A box of 400 by 120 doubles the drawing to
  // 400 by 240 and loses 60 at the top and at the bottom, so what matters belongs near the middle.
  // The picture is hidden from screen readers, so the name of the practice has to be given beside
  // it.
  return (
    <svg
      viewBox="0 0 200 120"
      preserveAspectRatio="xMidYMid slice"
      className={styles.cover}
      style={style}
      aria-hidden
    >
      {art}
    </svg>
  )
}
