import { Check } from '@/ui/icons/icons.tsx'
import styles from './InterestSwitch.module.css'

type InterestSwitchProps = {
  readonly interested: boolean
  readonly onToggle: () => void
  /** The id of the element that names the extension. */
  readonly describedBy?: string
}

export function InterestSwitch({ interested, onToggle, describedBy }: InterestSwitchProps) {
  return (
    <button
      type="button"
      role="switch"
      aria-checked={interested}
      aria-describedby={describedBy}
      className={`name inline pressable ${styles.switch}`}
      onClick={onToggle}
    >
      <span className={`centred ${styles.box}`}>{interested && <Check size={13} strokeWidth={2.5} />}</span>
      I&apos;d use this
    </button>
  )
}
