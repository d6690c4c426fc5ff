import type { ReactNode } from 'react'
import type { FollowedPerson, Snapshot } from '@bridge/grove.ts'
import { lastingOf } from '@bridge/groveRules.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { badgeCatalogue } from '@/rewards/badges/badges.ts'
import { BadgeMedal } from '@/rewards/emblems/BadgeMedal.tsx'
import styles from './people.module.css'
import { WeekDots } from './WeekDots.tsx'

type Fact = readonly [label: string, value: ReactNode]

const given = <Value,>(value: Value | null | undefined): value is Value =>
  value !== null && value !== undefined

/** Without the week, when that is over: its friend has not been seen since. */
export function currentSnapshot(
  { snapshot, snapshotAt }: Partial<Pick<FollowedPerson, 'snapshot' | 'snapshotAt'>>,
  now: Date,
): Snapshot | null {
  if (!snapshot || !snapshotAt) return snapshot ?? null
  return lastingOf(snapshot, snapshotAt, now.getTime())
}

/** What a friend has chosen to show, in words; empty when there is nothing to tell. */
export function snapshotFacts(snapshot: Snapshot): readonly Fact[] {
  const { showUpWeek, focusWeekMinutes, level, habitsWeek, identity, shelf } = snapshot
  const badges = (shelf ?? []).flatMap((id) => badgeCatalogue.find((badge) => badge.id === id) ?? [])
  const facts: readonly (Fact | false)[] = [
    given(showUpWeek) && ['This week', <WeekDots key="week" week={showUpWeek} />],
    given(focusWeekMinutes) && ['Focus this week', `${Math.round(focusWeekMinutes / 6) / 10} h`],
    given(level) && ['Level', level],
    given(habitsWeek) && ['Habit check-ins this week', habitsWeek],
    Boolean(identity?.length) && ['Becoming', identity?.join(', ')],
    badges.length > 0 && [
      'Badge shelf',
      <ul key="shelf" className={`wrap ${styles.shelf}`}>
        {badges.map((badge) => (
          <li key={badge.id}>
            <BadgeMedal badge={badge} size={26} /> {badge.name}
          </li>
        ))}
      </ul>,
    ],
  ]
  return facts.filter((fact) => fact !== false)
}

export function SnapshotFacts({ snapshot }: { readonly snapshot: Snapshot }) {
  const facts = snapshotFacts(snapshot)
  if (facts.length === 0) return null
  return (
    <Card as="section" padding="lg">
      <dl className={styles.facts}>
        {facts.map(([label, value]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    </Card>
  )
}
