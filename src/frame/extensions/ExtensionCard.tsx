import { useId } from 'react'
import { Card } from '@/ui/controls/Card.tsx'
import { Check, ChevronRight } from '@/ui/icons/icons.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import styles from './ExtensionCard.module.css'
import type { Extension } from './extensionCatalog.ts'
import { InterestSwitch } from './InterestSwitch.tsx'

type ExtensionCardProps = {
  readonly ext: Extension
  readonly interested: boolean
  readonly onToggle: (id: string) => void
  readonly onOpen: (ext: Extension) => void
}

export function PlugsInto({ sections }: { readonly sections: readonly string[] }) {
  return (
    <div className={`row caption ${styles.plugs}`}>
      <span>Plugs into</span>
      {sections.map((section) => (
        <Pill key={section}>{section}</Pill>
      ))}
    </div>
  )
}

export function ExtensionCard({ ext, interested, onToggle, onOpen }: ExtensionCardProps) {
  const id = useId()
  const { icon: Icon } = ext
  return (
    <Card as="article" aria-labelledby={id} className={styles.card} data-chosen={interested || undefined}>
      <header>
        <span className={`centred ${styles.icon}`}>
          <Icon size={20} />
        </span>
        <Pill>Coming soon</Pill>
      </header>
      <h3 id={id}>{ext.name}</h3>
      <p className={styles.promise}>{ext.promise}</p>
      <PlugsInto sections={ext.plugsInto} />
      <ul className={`hint ${styles.features}`}>
        {ext.features.map((feature) => (
          <li key={feature}>
            <Check size={14} />
            {feature}
          </li>
        ))}
      </ul>
      <footer>
        <InterestSwitch interested={interested} describedBy={id} onToggle={() => onToggle(ext.id)} />
        <button
          type="button"
          className={`hint inline ${styles.more}`}
          aria-describedby={id}
          onClick={() => onOpen(ext)}
        >
          See what it adds
          <ChevronRight size={14} />
        </button>
      </footer>
    </Card>
  )
}
