import { useParams } from 'react-router-dom'
import { useGroveGate } from './GroveGate.tsx'
import { GroveListPage } from './GroveListPage.tsx'
import { GrovePersonPage } from './GrovePersonPage.tsx'
import styles from './page.module.css'

/** My grove, or one of its people. */
export function GrovePage() {
  const { userId } = useParams()
  const gate = useGroveGate()
  return (
    <div className={styles.page}>
      {gate ?? (userId ? <GrovePersonPage key={userId} userId={userId} /> : <GroveListPage />)}
    </div>
  )
}
