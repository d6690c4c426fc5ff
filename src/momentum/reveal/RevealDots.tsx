import styles from './RevealDots.module.css'

/** The steps that are passed, the current one and those that wait. */
export const RevealDots = ({ count, current }: { readonly count: number; readonly current: number }) => (
  <span role="img" aria-label={`Step ${current + 1} of ${count}`} className={styles.dots}>
    {Array.from({ length: count }, (_, index) => (
      <span
        key={index}
        data-past={index < current || undefined}
        data-current={index === current || undefined}
      />
    ))}
  </span>
)
