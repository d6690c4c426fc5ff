import styles from './cards.module.css'
import { MainAction } from './MainAction.tsx'

export const ArrivalFreshStart = ({ onPick }: { readonly onPick: () => void }) => (
  <section className={styles.card}>
    <h2>Welcome back.</h2>
    <p>Today is a clean page. Nothing to catch up on, only one thing to begin with.</p>
    <MainAction onClick={onPick}>Pick one thing for today</MainAction>
  </section>
)
