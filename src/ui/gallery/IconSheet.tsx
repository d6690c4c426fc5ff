import { Section } from '../controls/Card.tsx'
import * as icons from '../icons/icons.tsx'
import type { IconComponent } from '../icons/icons.tsx'
import styles from './Gallery.module.css'

const all = Object.entries(icons).filter(
  (entry): entry is [string, IconComponent] => /^[A-Z]/.test(entry[0]) && typeof entry[1] === 'function',
)

export function IconSheet() {
  return (
    <Section title="Icons" description={`${all.length} drawings of one hand`}>
      <ul className={styles.icons}>
        {all.map(([name, Icon]) => (
          <li key={name}>
            <Icon size={24} />
            <span title={name}>{name}</span>
          </li>
        ))}
      </ul>
    </Section>
  )
}
