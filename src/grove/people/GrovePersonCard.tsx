import type { VisitedPerson } from '@bridge/grove.ts'
import { parseDateValue } from '@/dates/dates.ts'
import { GroveFace } from '@/friends/GroveFace.tsx'
import { groveTimeAgo } from '@/friends/groveTimeAgo.ts'
import { OfflineLine } from '@/friends/OfflineLine.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { ActionMenu } from '@/ui/menus/ActionMenu.tsx'
import { LeafButton } from './LeafButton.tsx'
import styles from './people.module.css'
import { SnapshotFacts } from './SnapshotFacts.tsx'

type GrovePersonCardProps = {
  readonly person: VisitedPerson
  /** When they began to grow with me. */
  readonly since: string | null | undefined
  readonly offline: boolean
  readonly cachedAt: string | null
  readonly onGrow: (person: VisitedPerson) => void
  readonly onStop: (person: VisitedPerson) => void
  readonly onBlock: (person: VisitedPerson) => void
}

const monthText = new Intl.DateTimeFormat(undefined, { month: 'short', year: 'numeric' })

function sinceText(since: string | null | undefined, month: string | undefined): string | undefined {
  const time = parseDateValue(since)
  return time ? monthText.format(time) : month
}

/** Everything that a person shows me of themselves. */
export function GrovePersonCard({
  person,
  since,
  offline,
  cachedAt,
  onGrow,
  onStop,
  onBlock,
}: GrovePersonCardProps) {
  const { name, avatar, about, iFollow, followsMe, snapshot, shared } = person
  const month = sinceText(since, snapshot?.since)
  const showsMore = snapshot !== null && Object.keys(snapshot).length > 0
  return (
    <Card padding="lg" className={styles.person}>
      <header>
        <GroveFace value={avatar} name={name} size={72} />
        <div className={styles.who}>
          <h1>{name}</h1>
          {about && <p>{about}</p>}
          {month && <p className={styles.since}>Growing since {month}</p>}
        </div>
        <div className={styles.actions}>
          {(iFollow === 'accepted' || followsMe) && <LeafButton person={person} />}
          {iFollow ? (
            <Button variant="quiet" disabled={offline} onClick={() => onStop(person)}>
              {iFollow === 'pending' ? 'Requested' : 'Growing with'}
            </Button>
          ) : (
            <Button variant="primary" disabled={offline} onClick={() => onGrow(person)}>
              Grow with
            </Button>
          )}
          <ActionMenu
            label={`More for ${name}`}
            items={[{ label: 'Block', danger: true, disabled: offline, onSelect: () => onBlock(person) }]}
          />
        </div>
      </header>
      {offline && cachedAt && (
        <OfflineLine>You&apos;re offline. Showing what was saved {groveTimeAgo(cachedAt)}.</OfflineLine>
      )}
      {showsMore ? (
        <SnapshotFacts snapshot={snapshot} />
      ) : (
        <p className={styles.quiet}>
          {iFollow === 'accepted'
            ? `${name} has not shared anything beyond their card yet.`
            : 'You see more once you grow with each other.'}
        </p>
      )}
      {shared.length > 0 && (
        <section className={styles.shared}>
          <h2>Shared with you</h2>
          <ul>
            {shared.map(({ id, title }) => (
              <li key={id}>{title}</li>
            ))}
          </ul>
        </section>
      )}
    </Card>
  )
}
