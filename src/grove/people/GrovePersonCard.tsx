import type { VisitedPerson } from '@bridge/grove.ts'
import { parseDateValue } from '@/dates/dates.ts'
import { GroveFace } from '@/friends/GroveFace.tsx'
import { TimeAgo } from '@/friends/TimeAgo.tsx'
import { OfflineLine } from '@/friends/OfflineLine.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Section } from '@/ui/controls/Card.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { ActionMenu } from '@/ui/menus/ActionMenu.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { LeafButton } from './LeafButton.tsx'
import styles from './people.module.css'
import { currentSnapshot, SnapshotFacts } from './SnapshotFacts.tsx'

type GrovePersonCardProps = {
  readonly person: VisitedPerson
  /** When they began to grow with me. */
  readonly since: string | null | undefined
  readonly offline: boolean
  readonly cachedAt: string | null
  readonly onGrow: (person: VisitedPerson) => Promise<void>
  readonly onStop: (person: VisitedPerson) => Promise<void>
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
  const { name, avatar, about, iFollow, followsMe, shared } = person
  const snapshot = currentSnapshot(person, useNow())
  const { run, isBusy } = useInFlight()
  const isWeekOver = Object.keys(snapshot ?? {}).length < Object.keys(person.snapshot ?? {}).length
  const month = sinceText(since, snapshot?.since)
  const showsMore = snapshot !== null && Object.keys(snapshot).length > 0
  return (
    <>
      <PageHeader title={name}>
        {(iFollow === 'accepted' || followsMe) && <LeafButton person={person} />}
        {iFollow ? (
          <Button
            variant="quiet"
            disabled={offline}
            busy={isBusy()}
            onClick={() => void run(() => onStop(person))}
          >
            {iFollow === 'pending' ? 'Requested' : 'Growing with'}
          </Button>
        ) : (
          <Button
            variant="primary"
            disabled={offline}
            busy={isBusy()}
            onClick={() => void run(() => onGrow(person))}
          >
            Grow with
          </Button>
        )}
        <ActionMenu
          label={`More for ${name}`}
          items={[{ label: 'Block', danger: true, disabled: offline, onSelect: () => onBlock(person) }]}
        />
      </PageHeader>
      <div className={`row ${styles.person}`}>
        <GroveFace value={avatar} name={name} size={72} />
        <div>
          {about && <p className={styles.aboutThem}>{about}</p>}
          {month && <p className={styles.quiet}>Growing since {month}</p>}
          {isWeekOver && <p className={styles.quiet}>Nothing new from {name} this week yet.</p>}
          {!showsMore && !isWeekOver && (
            <p dir="ltr" className={styles.quiet}>
              {iFollow === 'accepted'
                ? `${name} has not shared anything beyond their card yet.`
                : 'You see more once you grow with each other.'}
            </p>
          )}
        </div>
      </div>
      {offline && cachedAt && (
        <OfflineLine>
          You&apos;re offline. Showing what was saved <TimeAgo time={cachedAt} />.
        </OfflineLine>
      )}
      {showsMore && <SnapshotFacts snapshot={snapshot} />}
      {shared.length > 0 && (
        <Section title="Shared with you">
          <ul className={styles.shared}>
            {shared.map(({ id, title }) => (
              <li key={id}>{title}</li>
            ))}
          </ul>
        </Section>
      )}
    </>
  )
}
