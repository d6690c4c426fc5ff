import { type KeyboardEvent, useId } from 'react'
import { classes } from '@/ui/classes.ts'
import { Hourglass } from '@/ui/icons.tsx'
import { TextInput } from '@/ui/TextInput.tsx'
import styles from './EstimatePicker.module.css'
import { type EstimateChoice, estimateChoices } from './estimates.ts'

export { estimateLabels, formatEstimate, resolveEstimateMinutes } from './estimates.ts'

export type EstimatePickerProps = {
  /** Null while nothing is chosen; 0 is "Not sure". */
  readonly choice: EstimateChoice | null
  readonly customMinutes: string
  readonly onChoose: (choice: EstimateChoice) => void
  readonly onCustomChange: (text: string) => void
  /** The form waits for an answer. */
  readonly showHint?: boolean
}

const steps: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

export function EstimatePicker({
  choice,
  customMinutes,
  onChoose,
  onCustomChange,
  showHint = false,
}: EstimatePickerProps) {
  const hintId = useId()
  const chosen = estimateChoices.findIndex(({ value }) => value === choice)

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const step = steps[event.key]
    if (!step) return
    event.preventDefault()
    const radios = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="radio"]')]
    const from = radios.indexOf(document.activeElement as HTMLElement)
    const next = (from + step + radios.length) % radios.length
    radios[next]?.focus()
    // The custom chip takes the focus into its field, so the arrows only pass over it.
    if (estimateChoices[next]!.value !== 'custom') onChoose(estimateChoices[next]!.value)
  }

  return (
    <div className={styles.picker} data-waiting={showHint || undefined}>
      <span className={styles.label}>
        <Hourglass size={14} />
        How long will this take?
      </span>
      <div className={styles.row}>
        <div
          role="radiogroup"
          aria-label="Estimated time"
          aria-describedby={showHint ? hintId : undefined}
          className={styles.choices}
          onKeyDown={onKeyDown}
        >
          {estimateChoices.map(({ label, value }, index) => (
            <button
              key={label}
              type="button"
              role="radio"
              aria-checked={index === chosen}
              tabIndex={index === Math.max(0, chosen) ? 0 : -1}
              className={classes(styles.choice, value === 0 && styles.quiet)}
              onClick={() => onChoose(value)}
            >
              {label}
            </button>
          ))}
        </div>
        {choice === 'custom' && (
          <TextInput
            autoFocus
            type="number"
            size="sm"
            className={styles.custom}
            aria-label="Estimated minutes"
            min={5}
            max={1440}
            step={5}
            suffix="min"
            value={customMinutes}
            onChange={onCustomChange}
          />
        )}
      </div>
      {showHint && (
        <p id={hintId} role="status" className={styles.hint}>
          A rough guess is fine. It helps plan a realistic day.
        </p>
      )}
    </div>
  )
}

export default EstimatePicker
