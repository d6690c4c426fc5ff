/*
 * Offers colours as native radio inputs, which brings arrow keys and single choice from the
 * browser. The chosen colour stays with the caller.
 */
import { useId } from 'react'
import type { ItemColor } from '../theme/itemColors.ts'
import styles from './ColorSwatches.module.css'

type ColorSwatchesProps<T extends ItemColor> = {
  readonly label?: string
  readonly colors: readonly T[]
  /**
   * A plain string, so a colour outside `colors` is allowed and simply leaves every dot unchecked.
   */
  readonly value: string
  readonly onChange: (color: T) => void
}

/** The colour of an item, one dot for each. */
export function ColorSwatches<T extends ItemColor>({
  label = 'Color',
  colors,
  value,
  onChange,
}: ColorSwatchesProps<T>) {
  // Radios sharing a name exclude each other, so each instance needs its own or two pickers in one
  // form would act as one.
  const group = useId()
  return (
    <fieldset className={`row ${styles.colors}`}>
      <legend>{label}</legend>
      {colors.map((color) => (
        <input
          key={color}
          type="radio"
          name={group}
          className={`centred ${styles.swatch}`}
          data-hue={color}
          aria-label={`${label} ${color}`}
          title={color}
          checked={value === color}
          onChange={() => onChange(color)}
        />
      ))}
    </fieldset>
  )
}
