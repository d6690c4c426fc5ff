/*
 * Shows the badge collection and lets a person narrow and sort it. The badge rows and stats come
 * from the parent and are joined once into a list with progress; the filter, group and order
 * chosen here only decide which part of that list becomes tiles. The strip of next badges is
 * worked out from the rows and stats directly, so those choices leave it alone. Pressing a badge
 * in either place hands it to onOpen, and the parent does the rest.
 */
import { useMemo, useState } from 'react'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { Trophy } from '@/ui/icons/icons.tsx'
import { badgeGroups, nextBadges, type Badge } from '@/rewards/badges/badges.ts'
import type { AllTimeStats } from '@/rewards/stats/momentumStats.ts'
import { SectionHeading } from '../page/PageSection.tsx'
import {
  badgeSortOptions,
  chooseBadges,
  countCollected,
  withProgress,
  type BadgeFilter,
  type BadgeRows,
  type BadgeSort,
  type GroupFilter,
} from './badgeList.ts'
import { BadgeTile } from './BadgeTile.tsx'
import styles from './BadgeCollection.module.css'
import { NextUp } from './NextUp.tsx'

type BadgeCollectionProps = {
  readonly stats: Partial<AllTimeStats>
  readonly badges: BadgeRows
  readonly onOpen: (badge: Badge) => void
}

/**
 * The satisfies check ties each value to BadgeFilter, while as const keeps the literal types that
 * setShow needs.
 */
const filters = [
  { value: 'all', label: 'All' },
  { value: 'got', label: 'Collected' },
  { value: 'next', label: 'To unlock' },
] as const satisfies readonly { readonly value: BadgeFilter; readonly label: string }[]

export function BadgeCollection({ stats, badges: rows, onOpen }: BadgeCollectionProps) {
  const [show, setShow] = useState<BadgeFilter>('all')
  const [group, setGroup] = useState<GroupFilter>('all')
  const [sort, setSort] = useState<BadgeSort>('near')

  // Kept apart from the choices, so a new filter or order only runs chooseBadges again. This saves
  // work only while the parent passes the same rows and stats objects between renders.
  const list = useMemo(() => withProgress(rows, stats), [rows, stats])
  const next = useMemo(() => nextBadges(rows, stats, 3), [rows, stats])
  // The options object is built inside the memo; as a dependency it would be new on each render
  // and defeat it.
  const chosen = useMemo(() => chooseBadges(list, { show, group, sort }), [list, show, group, sort])
  // Counts in the whole list, not in the chosen part, so the heading and the chip titles stay the
  // same whatever is filtered.
  const tally = (of: GroupFilter) => {
    const { collected, total } = countCollected(list, of)
    return `${collected} of ${total}`
  }

  // A tile is new only when its row has seen at exactly 0. A badge without a row gives undefined
  // there and is never marked new.
  return (
    <section aria-label="Badge collection" className={`column ${styles.collection}`}>
      <header className={`row ${styles.head}`}>
        <SectionHeading icon={Trophy} title="Your collection" note={tally('all')} />
        <Segmented label="Sort badges" size="sm" options={badgeSortOptions} value={sort} onChange={setSort} />
        <Segmented label="Show badges" size="sm" options={filters} value={show} onChange={setShow} />
      </header>
      {next.length > 0 && <NextUp badges={next} onOpen={onOpen} />}
      <ChipRow label="Badge group">
        <Chip selected={group === 'all'} title="Every group" onClick={() => setGroup('all')}>
          All groups
        </Chip>
        {badgeGroups.map((name) => (
          <Chip key={name} selected={group === name} title={tally(name)} onClick={() => setGroup(name)}>
            {name}
          </Chip>
        ))}
      </ChipRow>
      {chosen.length === 0 ? (
        <EmptyState title="Nothing here yet. Pick another group, or keep going: the next badge is closer than it looks." />
      ) : (
        <div className={styles.grid}>
          {chosen.map(({ badge, row }) => (
            <BadgeTile
              key={badge.id}
              badge={badge}
              stats={stats}
              row={row}
              isNew={row?.seen === 0}
              onOpen={onOpen}
            />
          ))}
        </div>
      )}
    </section>
  )
}
