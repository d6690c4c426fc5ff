import { useId } from 'react'
import { ChoiceChips } from '../controls/ChoiceChips.tsx'
import { Hourglass } from '../icons/icons.tsx'
import { TextInput } from '../controls/TextInput.tsx'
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

const chips = estimateChoices.map(({ value, label }) => ({
  value,
  label,
  quiet: value === 0,
  movesFocus: value === 'custom',
}))

export function EstimatePicker({
  choice,
  customMinutes,
  onChoose,
  onCustomChange,
  showHint = false,
}: EstimatePickerProps) {
  const hintId = useId()

  return (
    <div className="column">
      <span className={`row ${styles.label}`}>
        <Hourglass size={14} />
        How long will this take?
      </span>
      <div className={`row ${styles.row}`}>
        <ChoiceChips
          options={chips}
          value={choice}
          onChoose={onChoose}
          label="Estimated time"
          describedBy={showHint ? hintId : undefined}
          waiting={showHint}
        />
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
        <p id={hintId} role="status" className="hint">
          A rough guess is fine. It helps plan a realistic day.
        </p>
      )}
    </div>
  )
}

export default EstimatePicker
