/*
 * Draws a native range input and tells its styles how far along the value is. The caller keeps the
 * value and gets a number back.
 */
import type { CSSProperties } from 'react'
import { classes } from '../page/classes.ts'
import { useFieldControl } from './fieldContext.ts'
import styles from './Slider.module.css'

export type SliderProps = {
  readonly value: number
  readonly onChange: (value: number) => void
  readonly min?: number
  readonly max?: number
  readonly step?: number | 'any'
  /** The accessible name. */
  readonly label: string
  /** The value in words, such as "40 %". */
  readonly valueText?: string | undefined
  readonly disabled?: boolean | undefined
  readonly className?: string | undefined
}

export function Slider({
  value,
  onChange,
  min = 0,
  max = 100,
  step = 1,
  label,
  valueText,
  disabled,
  className,
}: SliderProps) {
  const field = useFieldControl()
  // 30 between 20 and 60 gives 10 / 40 = 0.25. An empty range gives 0 rather than a division by
  // zero. The value is not clamped here, so one outside the bounds gives a share outside 0 to 1.
  const style = { '--share': max > min ? (value - min) / (max - min) : 0 } as CSSProperties
  return (
    <input
      {...field}
      type="range"
      className={classes(styles.slider, className)}
      style={style}
      min={min}
      max={max}
      step={step}
      value={value}
      disabled={disabled}
      aria-label={label}
      aria-valuetext={valueText}
      onChange={(event) => onChange(Number(event.target.value))}
    />
  )
}
