import { AvatarPicture } from '@/ui/icons/AvatarPicture.tsx'
import { countLabel } from '@/dates/dates.ts'
import { personInitials, type GoalPerson } from './goalPeople.ts'
import styles from './PersonAvatar.module.css'

const roundOf = (size: number) => ({ width: size, height: size, fontSize: Math.round(size * 0.4) })

function nameOf(person: GoalPerson | null | undefined): string {
  if (!person) return 'Unassigned'
  return person.isMe ? `${person.name} (you)` : person.name
}

type PersonAvatarProps = {
  readonly person: GoalPerson | null | undefined
  readonly size?: number
  readonly title?: string
}

export const PersonAvatar = ({ person, size = 26, title = nameOf(person) }: PersonAvatarProps) => (
  <span
    className={styles.avatar}
    style={roundOf(size)}
    title={title}
    data-hue={person?.color ?? 'slate'}
    data-nobody={!person || person.left || undefined}
  >
    <AvatarPicture value={person?.photo} fallback={person ? personInitials(person.name) : '–'} />
  </span>
)

type AvatarStackProps = {
  readonly people: readonly GoalPerson[]
  readonly max?: number
  readonly size?: number
}

export function AvatarStack({ people, max = 4, size = 26 }: AvatarStackProps) {
  const more = people.length - max
  return (
    <span role="img" aria-label={countLabel(people.length, 'person', 'people')} className={styles.stack}>
      {people.slice(0, max).map((person) => (
        <PersonAvatar key={person.id ?? ''} person={person} size={size} />
      ))}
      {more > 0 && (
        <span className={styles.avatar} style={roundOf(size)} data-nobody>
          +{more}
        </span>
      )}
    </span>
  )
}
