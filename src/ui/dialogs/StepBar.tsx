import styles from './StepBar.module.css'

type StepBarProps = {
  readonly steps: readonly string[]
  readonly current: number
  readonly canOpen: (index: number) => boolean
  readonly onOpen: (index: number) => void
}

/** Where one is in a wizard, and the way back. */
export const StepBar = ({ steps, current, canOpen, onOpen }: StepBarProps) => (
  <ol className={styles.steps}>
    {steps.map((name, index) => (
      <li key={name}>
        <button
          type="button"
          aria-current={index === current ? 'step' : undefined}
          data-done={index < current || undefined}
          disabled={!canOpen(index)}
          onClick={() => onOpen(index)}
        >
          <span>{index + 1}</span>
          {name}
        </button>
      </li>
    ))}
  </ol>
)
