import { classes } from '../page/classes.ts'
import styles from './Kbd.module.css'

/** A key combination as key caps: ["Ctrl", "K"]. */
export function Kbd({
  keys,
  className,
}: {
  readonly keys: readonly string[]
  readonly className?: string | undefined
}) {
  return (
    <span className={classes(styles.keys, className)}>
      {keys.map((key) => (
        <kbd key={key}>{key}</kbd>
      ))}
    </span>
  )
}
