/*
 * Draws the picture for an idea, looked up by the idea's id, as one SVG on a coloured ground. The
 * shapes are constant and share a coordinate space of 200 by 120, while the idea's colour reaches
 * the stylesheet through `data-hue`. The picture is hidden from assistive technology, so the text
 * beside it has to carry the meaning.
 */
import type { ReactNode } from 'react'
import type { HabitIdea } from './habitIdeas.ts'
import styles from './HabitIdeaArt.module.css'

/**
 * The record is keyed by the union of ids, so a new id does not compile until it has a drawing. In
 * `loop` the dots follow from the ellipse: centre 100,62 with radii 52 and 36 puts them at y 26, x
 * 152 and y 98, and the star around x 48. Change them together.
 */
const arts: Readonly<Record<HabitIdea['id'], ReactNode>> = {
  shortcut: (
    <>
      <path className={styles.faint} d="M30 88C52 88 54 66 74 70S96 96 118 86S146 60 170 88" />
      <path d="M30 88C62 22 138 22 170 88" />
      <circle className={styles.solid} cx="124" cy="43.5" r="7" />
      <circle className={styles.soft} cx="30" cy="88" r="5" />
      <circle className={styles.soft} cx="170" cy="88" r="5" />
    </>
  ),
  loop: (
    <>
      <ellipse cx="100" cy="62" rx="52" ry="36" />
      <path d="M122 31.5 133 30l-3.5 10.5" />
      <circle className={styles.soft} cx="100" cy="26" r="6.5" />
      <circle className={styles.soft} cx="152" cy="62" r="6.5" />
      <circle className={styles.solid} cx="100" cy="98" r="6.5" />
      <path
        className={styles.solid}
        d="M48 51.5 51 58.5 58.5 59.2 52.8 64.2 54.5 71.6 48 67.7 41.5 71.6 43.2 64.2 37.5 59.2 45 58.5Z"
      />
    </>
  ),
  small: (
    <>
      <circle className={styles.faint} cx="100" cy="60" r="42" />
      <path d="M100 18A42 42 0 0 1 121 23.6" />
      <path d="M100 82V62" />
      <path className={styles.solid} d="M100 68C99 58 94 52.5 84 52C84.5 62 89.5 68 100 68Z" />
      <path className={styles.soft} d="M100 62C100.5 51 106 45.5 116.5 45C116 56 111 62 100 62Z" />
      <path d="M86 84H114" />
    </>
  ),
  replace: (
    <>
      <path className={styles.faint} d="M94 64C118 64 128 82 166 94" />
      <path d="M32 64H94C120 64 128 42 164 32" />
      <path d="M154 28.5 166 31.5 158.5 41.5" />
      <circle className={styles.solid} cx="94" cy="64" r="7" />
      <circle className={styles.soft} cx="32" cy="64" r="5" />
    </>
  ),
}

/** `whole` shows all of the drawing; without it the drawing fills its box. */
export const HabitIdeaArt = ({
  idea,
  whole = false,
}: {
  readonly idea: HabitIdea
  /**
   * In a box of 120 by 120, `meet` scales by 0.6 and leaves bands of 24 above and below, while
   * `slice` keeps scale 1 and cuts 40 off both sides.
   */
  readonly whole?: boolean
}) => (
  <svg
    viewBox="0 0 200 120"
    className={styles.art}
    data-hue={idea.color}
    preserveAspectRatio={`xMidYMid ${whole ? 'meet' : 'slice'}`}
    aria-hidden
  >
    <rect className={styles.ground} width="200" height="120" />
    {arts[idea.id]}
  </svg>
)
