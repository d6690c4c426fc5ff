import styles from './AccentPreview.module.css'

/** What the accent does to a page. Nothing here can be pressed. */
export function AccentPreview() {
  return (
    <div role="img" aria-label="Preview of your accent" className={`row ${styles.preview}`}>
      <span className={styles.button}>Start focus</span>
      <span className={styles.track}>
        <span className={styles.bar} />
      </span>
      <span className={styles.chip}>Habit done</span>
      <span className={styles.link}>A link looks like this</span>
    </div>
  )
}
