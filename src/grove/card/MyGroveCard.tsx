import type { GroveCard } from '@bridge/status.ts'
import { GroveFace } from '@/friends/GroveFace.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { whatFriendsSee } from '../snapshotFields.ts'
import styles from './card.module.css'

/** How friends see me. */
export function MyGroveCard({ me }: { readonly me: Pick<GroveCard, 'avatar' | 'displayName' | 'about'> }) {
  const { visibility } = useSettings().settings.grove
  return (
    <div className={`row ${styles.me}`}>
      <GroveFace value={me.avatar} name={me.displayName} size={56} />
      <div>
        <b>{me.displayName}</b>
        <p>{me.about || whatFriendsSee(visibility)}</p>
      </div>
    </div>
  )
}
