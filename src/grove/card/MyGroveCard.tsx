import type { GroveCard } from '@bridge/status.ts'
import { GroveFace } from '@/friends/GroveFace.tsx'
import styles from './card.module.css'

/** How friends see me. */
export const MyGroveCard = ({ me }: { readonly me: Pick<GroveCard, 'avatar' | 'displayName' | 'about'> }) => (
  <div className={`row ${styles.me}`}>
    <GroveFace value={me.avatar} name={me.displayName} size={56} />
    <div>
      <b>{me.displayName}</b>
      <p>{me.about || 'Your Grove card: name and face. More only if you choose it in Settings.'}</p>
    </div>
  </div>
)
