import { navLabel } from './navigation.ts'
import styles from './ComingLater.module.css'

/** Stands in for a screen that this version does not have yet. */
export function ComingLater({ id }: { readonly id: string }) {
  return (
    <section className={styles.page}>
      <h1>{navLabel(id)}</h1>
      <p>This page comes in a later version.</p>
    </section>
  )
}
