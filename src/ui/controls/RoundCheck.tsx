import { Check } from '../icons/icons.tsx'
import { classes } from '../page/classes.ts'
import styles from './RoundCheck.module.css'

type RoundCheckProps = {
  readonly checked?: boolean
  /** The accessible name, such as: Mark "Buy shoes" done. */
  readonly label: string
  readonly title?: string
  readonly size?: number
  readonly onToggle: () => void
  readonly className?: string | undefined
}

/** The round box that ends a small piece of work. It answers the press itself, before anything is saved. */
export const RoundCheck = ({
  checked = false,
  label,
  title,
  size = 22,
  onToggle,
  className,
}: RoundCheckProps) => (
  <button
    type="button"
    data-once
    className={classes('centred', styles.check, className)}
    style={{ width: size, height: size }}
    data-checked={checked || undefined}
    aria-label={label}
    title={title}
    onClick={(event) => {
      event.stopPropagation()
      onToggle()
    }}
  >
    <Check size={Math.round(size * 0.62)} strokeWidth={2.75} />
  </button>
)
