import styles from './StrengthMeter.module.css'

export type Strength = 0 | 1 | 2 | 3

/** How many of small letters, capitals, digits and everything else the text has. */
export const kindsOf = (text: string): number =>
  [/[a-z]/, /[A-Z]/, /[0-9]/, /[^a-zA-Z0-9]/].filter((kind) => kind.test(text)).length

/** Stands as the hint of a `Field`, which ties it to the input. */
export function StrengthMeter({
  strength,
  texts,
}: {
  readonly strength: Strength
  /** By strength. */
  readonly texts: readonly string[]
}) {
  return (
    <span className={`row ${styles.meter}`} data-strength={strength}>
      {[1, 2, 3].map((bar) => (
        <span key={bar} className={styles.bar} data-lit={strength >= bar || undefined} />
      ))}
      <span>{texts[strength]}</span>
    </span>
  )
}
