/*
 * Draws a flower as a small SVG, chosen by the id of its species. `FlowerMark` looks the species
 * up, picks a drawing function by its bloom shape and passes it the colours, with the petal colour
 * replaced if the caller gave one. The drawing functions share a 24 by 24 box, so `size` scales
 * them all alike. Those with rings of petals or florets build them by turning one shape around a
 * centre.
 */
import type { ReactNode } from 'react'
import { type BloomShape, speciesById } from './model/species.ts'
import styles from './FlowerMark.module.css'

type Colours = { readonly petal: string; readonly center: string; readonly stem: string }

/**
 * Spreads the turns evenly over the full circle: a count of 9 gives 0, 40, 80 and so on up to 320
 * degrees. Each turn is different, so callers can use it as the React key.
 */
const around = (count: number, draw: (turn: number) => ReactNode, from = 0): ReactNode[] =>
  Array.from({ length: count }, (_, index) => draw(from + (index * 360) / count))

/**
 * Draws one petal straight up and turns it about the middle. A reach of 7.6 puts its centre at y
 * 6.7 with a half height of 4.4, so it runs from 2.3 to 11.1. The inner end is covered by the
 * centre circle, which therefore has to be drawn after the petals.
 */
const petals = (count: number, reach: number, width: number, { petal }: Colours): ReactNode =>
  around(count, (turn) => (
    <ellipse
      key={turn}
      cx="12"
      cy={12 - reach / 2 - 1.5}
      rx={width}
      ry={reach / 2 + 0.6}
      transform={`rotate(${turn} 12 12)`}
      fill={petal}
      className={styles.petal}
    />
  ))

/** Each flower head as it stands in the garden, seen from the front. */
const heads: Readonly<Record<BloomShape, (colours: Colours) => ReactNode>> = {
  disc: (colours) => (
    <>
      {petals(12, 7.6, 1.9, colours)}
      <circle cx="12" cy="12" r="4.6" fill={colours.center} />
      <circle cx="10.6" cy="10.6" r="1.5" fill="#fff" opacity="0.16" />
    </>
  ),
  daisy: (colours) => (
    <>
      {petals(9, 7.6, 2, colours)}
      <circle cx="12" cy="12" r="3.1" fill={colours.center} />
    </>
  ),
  cup: ({ petal, center, stem }) => (
    <>
      <path d="M12 15.5V22.5M12 21.5C9.5 21.3 7.6 19.8 7 17.2" className={styles.stalk} stroke={stem} />
      <path
        d="M5.6 3.4C8 3.6 9.4 4.8 12 2.2C14.6 4.8 16 3.6 18.4 3.4C19.6 11.2 17 16.6 12 16.6S4.4 11.2 5.6 3.4Z"
        fill={petal}
      />
      <path d="M12 2.2C15.2 6.4 15.4 12.4 12 16.6C8.6 12.4 8.8 6.4 12 2.2Z" fill={center} opacity="0.55" />
    </>
  ),
  ball: (colours) => (
    <>
      {petals(12, 6.4, 2.5, colours)}
      <circle cx="12" cy="12" r="6" fill={colours.center} />
      <circle cx="12" cy="12" r="4.4" fill={colours.petal} />
      <circle cx="12" cy="12" r="2.4" fill={colours.center} />
    </>
  ),
  // The pairs of florets grow and move apart on the way down: the top row sits 0.9 either side of
  // the middle with radius 1.5, the fifth 2.3 with radius 2.06. Rows alternate between the petal
  // and centre colours.
  spike: ({ petal, center, stem }) => (
    <>
      <path d="M12 9V22.5M7.4 22.5L9 15M16.6 22.5L15 15" className={styles.stalk} stroke={stem} />
      {[2.6, 5.4, 8.2, 11, 13.6].map((y, row) => (
        <g key={y} fill={row % 2 ? center : petal}>
          <circle cx={12 - 0.9 - row * 0.35} cy={y} r={1.5 + row * 0.14} />
          <circle cx={12 + 0.9 + row * 0.35} cy={y + 0.7} r={1.5 + row * 0.14} />
        </g>
      ))}
    </>
  ),
  // The ring turns about y 10.5, not 12, to leave room for the leaves below; the circles and the
  // rotation have to share that centre.
  cluster: ({ petal, center, stem }) => (
    <>
      <path
        d="M3 17C6 15.5 9.5 17 12 21.5C14.5 17 18 15.5 21 17C19 21 15.5 22.4 12 21.5C8.5 22.4 5 21 3 17Z"
        fill={stem}
      />
      <circle cx="12" cy="10.5" r="7.4" fill={center} />
      {around(7, (turn) => (
        <circle key={turn} cx="12" cy="4.9" r="2.7" transform={`rotate(${turn} 12 10.5)`} fill={petal} />
      ))}
      <circle cx="12" cy="10.5" r="2.8" fill={petal} />
    </>
  ),
}

/** A poppy is wide open where a tulip stays closed. */
const poppy = (colours: Colours) => (
  <>
    {petals(4, 8, 5, colours)}
    <circle cx="12" cy="12" r="3.2" fill={colours.center} />
    <circle cx="12" cy="12" r="1.2" fill={colours.stem} />
  </>
)

type FlowerMarkProps = {
  readonly species: string
  /** In place of the species' own petal colour. */
  readonly petal?: string | undefined
  /** Without colour, for a flower that is not out yet. */
  readonly muted?: boolean
  readonly size?: number
}

/** A flower of the garden beside its name. */
export function FlowerMark({ species, petal, muted = false, size = 24 }: FlowerMarkProps) {
  // An id that the species table does not know draws nothing, so callers need not check it first.
  const known = speciesById[species]
  if (!known) return null
  // The poppy is picked by id before its bloom shape is looked at, so that shape has no effect on
  // this drawing.
  const draw = species === 'poppy' ? poppy : heads[known.bloom]
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      aria-hidden="true"
      className={muted ? styles.muted : undefined}
    >
      {draw({ ...known, petal: petal ?? known.petal })}
    </svg>
  )
}
