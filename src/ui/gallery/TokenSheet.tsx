import { Section } from '../controls/Card.tsx'
import styles from './Gallery.module.css'

const surfaces = ['sunken', 'page', 'card', 'raised', 'overlay', 'field'] as const
const inks = [
  'text-strong',
  'text-normal',
  'text-muted',
  'accent-text',
  'success',
  'warning',
  'danger',
] as const

/** Every colour of words on every surface. */
export function TokenSheet() {
  return (
    <Section title="Words on surfaces">
      <div className={styles.swatches}>
        {surfaces.map((surface) => (
          <div key={surface} className={styles.swatch} style={{ background: `var(--surface-${surface})` }}>
            <h3>{surface}</h3>
            {inks.map((ink) => (
              <div key={ink} style={{ color: `var(--${ink})` }}>
                {ink}
              </div>
            ))}
          </div>
        ))}
      </div>
    </Section>
  )
}
