import { CloudChoices } from '@/friends/CloudChoices.tsx'
import { GroveFace } from '@/friends/GroveFace.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import styles from './BlockedList.module.css'
import { useHeldPeople } from './people/useHeldPeople.ts'

/** The people I have blocked. */
export function BlockedList() {
  const { lists, status, busy, unblockPerson } = useGrove()
  const { people, onClickCapture } = useHeldPeople(lists.blocked)
  const isOffline = status.state === 'offline'
  if (people.length === 0) return <span>Nobody is blocked.</span>
  return (
    <ul className={styles.people} onClickCapture={onClickCapture}>
      {people.map((person) => (
        <li key={person.userId}>
          <GroveFace value={person.avatar} name={person.name} size={28} />
          <span>{person.name}</span>
          <CloudChoices
            choices={[
              {
                label: 'Unblock',
                'aria-label': `Unblock ${person.name}`,
                disabled: isOffline || busy,
                title: isOffline ? 'Needs the internet' : undefined,
                ask: () => unblockPerson(person),
              },
            ]}
          />
        </li>
      ))}
    </ul>
  )
}
