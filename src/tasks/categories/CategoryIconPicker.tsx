import { useState, type CSSProperties, type KeyboardEvent } from 'react'
import { Check, Search } from '@/ui/icons/icons.tsx'
import { focusNextRadio } from '@/ui/controls/radioKeys.ts'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { categoryHueSwatches, categoryIconLibrary, toIconRef } from './categories.ts'
import { appIconComponents } from '@/ui/icons/byName.ts'
import styles from './CategoryIconPicker.module.css'

export type CategoryIconPickerProps = {
  /** An icon reference. */
  readonly value: string
  /** Null: the name decides. */
  readonly hue: number | null
  /** The colour that the name decides on. */
  readonly hueOfName: number
  readonly onChange: (icon: string) => void
  readonly onHueChange: (hue: number | null) => void
}

const swatches: readonly (number | null)[] = [null, ...categoryHueSwatches]

const hueStyle = (hue: number) => ({ '--category-hue': hue }) as CSSProperties

export function CategoryIconPicker({
  value,
  hue,
  hueOfName,
  onChange,
  onHueChange,
}: CategoryIconPickerProps) {
  const [search, setSearch] = useState('')
  const query = search.trim().toLowerCase()
  const shown = categoryIconLibrary.filter(({ icon, label, tags }) =>
    [label, icon, tags].join(' ').toLowerCase().includes(query),
  )
  const chosen = shown.findIndex(({ icon }) => toIconRef(icon) === value)

  const moveIcon = (event: KeyboardEvent<HTMLElement>) => {
    const next = focusNextRadio(event)
    const entry = next === null ? undefined : shown[next]
    if (entry) onChange(toIconRef(entry.icon))
  }
  const moveHue = (event: KeyboardEvent<HTMLElement>) => {
    const next = focusNextRadio(event)
    if (next !== null) onHueChange(swatches[next] ?? null)
  }

  return (
    <div className={`column ${styles.picker}`} style={hueStyle(hue ?? hueOfName)}>
      <TextInput
        size="sm"
        type="search"
        icon={Search}
        placeholder="Search icons"
        aria-label="Search icons"
        value={search}
        onChange={setSearch}
      />
      <div role="radiogroup" aria-label="Icon" className={styles.icons} onKeyDown={moveIcon}>
        {shown.map(({ icon, label }, index) => {
          const Icon = appIconComponents[icon]
          return (
            <button
              key={icon}
              type="button"
              role="radio"
              aria-checked={index === chosen}
              aria-label={label}
              title={label}
              tabIndex={index === Math.max(0, chosen) ? 0 : -1}
              className={`centred ${styles.icon}`}
              onClick={() => onChange(toIconRef(icon))}
            >
              <Icon size={18} />
            </button>
          )
        })}
        {shown.length === 0 && <p className={`hint ${styles.none}`}>No icon matches that.</p>}
      </div>
      <div role="radiogroup" aria-label="Colour" className={`wrap ${styles.colours}`} onKeyDown={moveHue}>
        {swatches.map((swatch) => (
          <button
            key={swatch}
            type="button"
            role="radio"
            aria-checked={swatch === hue}
            aria-label={swatch === null ? 'Automatic colour' : `Colour ${swatch}`}
            title={swatch === null ? 'Automatic' : undefined}
            tabIndex={swatch === hue ? 0 : -1}
            className={swatch === null ? styles.automatic : styles.swatch}
            style={swatch === null ? undefined : hueStyle(swatch)}
            onClick={() => onHueChange(swatch)}
          >
            {swatch === hue && <Check size={14} strokeWidth={2.5} />}
          </button>
        ))}
      </div>
    </div>
  )
}
