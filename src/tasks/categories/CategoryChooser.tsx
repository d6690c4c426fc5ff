import { useEffect, useState, type KeyboardEvent } from 'react'
import { Plus, Search } from '@/ui/icons/icons.tsx'
import { arrowStep } from '@/ui/controls/radioKeys.ts'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useSteadyHeight } from '@/ui/page/useSteadyHeight.ts'
import type { TaskCategory } from './categories.ts'
import styles from './CategoryChooser.module.css'
import { CategoryIcon } from './CategoryIcon.tsx'

export type CategoryChooserProps = {
  readonly categories: readonly TaskCategory[]
  /** The selected name. */
  readonly value: string
  readonly onChange: (name: string) => void
  /** Given, a chip "New" stands after the others. */
  readonly onNew?: (() => void) | undefined
  readonly iconSize?: number
}

/** With more categories than this the chips get a search field. */
const fewCategories = 8

/** Scrolls the grid alone: `scrollIntoView` would move the dialog around it as well. */
function showInside(grid: HTMLElement, chip: HTMLElement): void {
  const frame = grid.getBoundingClientRect()
  const box = chip.getBoundingClientRect()
  if (box.top < frame.top) grid.scrollTop += box.top - frame.top
  else if (box.bottom > frame.bottom) grid.scrollTop += box.bottom - frame.bottom
}

export function CategoryChooser({ categories, value, onChange, onNew, iconSize = 20 }: CategoryChooserProps) {
  const [search, setSearch] = useState('')
  const grid = useSteadyHeight()

  const searchable = categories.length > fewCategories
  const query = searchable ? search.trim().toLowerCase() : ''
  const shown = categories.filter((category) => category.name.toLowerCase().includes(query))
  const selected = shown.findIndex((category) => category.name === value)

  useEffect(() => {
    const chip = grid.current?.querySelector<HTMLElement>('[aria-checked="true"]')
    if (grid.current && chip) showInside(grid.current, chip)
  }, [grid, value, shown.length])

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const step = arrowStep(event.key)
    if (step === 0 || shown.length === 0) return
    event.preventDefault()
    const next = selected < 0 ? (step > 0 ? 0 : shown.length - 1) : selected + step
    const index = (next + shown.length) % shown.length
    onChange(shown[index]!.name)
    requestAnimationFrame(() =>
      grid.current?.querySelectorAll<HTMLElement>('[role="radio"]')[index]?.focus({ preventScroll: true }),
    )
  }

  return (
    <div className={`column ${styles.chooser}`}>
      {searchable && (
        <TextInput
          size="sm"
          type="search"
          icon={Search}
          placeholder="Find a category"
          aria-label="Find a category"
          maxLength={30}
          value={search}
          onChange={setSearch}
        />
      )}
      <div ref={grid} className={`row ${styles.grid}`}>
        <div role="radiogroup" aria-label="Category" className={styles.group} onKeyDown={onKeyDown}>
          {shown.map((category, index) => (
            <button
              key={category.name}
              type="button"
              role="radio"
              aria-checked={index === selected}
              tabIndex={index === Math.max(0, selected) ? 0 : -1}
              title={category.name}
              className={`inline ${styles.chip}`}
              onClick={() => onChange(category.name)}
            >
              <CategoryIcon category={category} size={iconSize} />
              <span className="truncate">{category.name}</span>
            </button>
          ))}
        </div>
        {onNew && (
          <button type="button" className={`inline ${styles.newChip}`} onClick={onNew}>
            <Plus size={15} />
            New
          </button>
        )}
        {shown.length === 0 && <p className="hint">No category matches.</p>}
      </div>
    </div>
  )
}
