import { GroveFace } from '@/friends/GroveFace.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import styles from './BlockedList.module.css'

/** The people I have blocked. */
export function BlockedList() {
  const { lists, status, busy, unblockPerson } = useGrove()
  const isOffline = status.state === 'offline'
  if (lists.blocked.length === 0) return <span>Nobody is blocked.</span>
  return (
    <ul className={styles.people}>
      {lists.blocked.map((person) => (
        <li key={person.userId}>
          <GroveFace value={person.avatar} name={person.name} size={28} />
          <span>{person.name}</span>
          <Button
            size="sm"
            aria-label={`Unblock ${person.name}`}
            disabled={isOffline || busy}
            title={isOffline ? 'Needs the internet' : undefined}
            onClick={() => void unblockPerson(person)}
          >
            Unblock
          </Button>
        </li>
      ))}
    </ul>
  )
}
