import type { FollowedPerson, PersonCard } from '@bridge/grove.ts'
import { CloudChoices, type CloudChoice } from '@/friends/CloudChoices.tsx'
import { GroveFace } from '@/friends/GroveFace.tsx'
import type { Answer } from '@/friends/groveStore.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { ActionMenu } from '@/ui/menus/ActionMenu.tsx'
import styles from './people.module.css'
import { currentSnapshot } from './SnapshotFacts.tsx'
import { WeekDots } from './WeekDots.tsx'

export type GroveListKind = 'following' | 'followers' | 'requests'
/** Only somebody I follow has a state and shows more than their card. */
export type ListedPerson = PersonCard & Partial<Pick<FollowedPerson, 'status' | 'snapshot' | 'snapshotAt'>>

type Act = (person: ListedPerson) => void

type GrovePersonRowProps = {
  readonly person: ListedPerson
  readonly kind: GroveListKind
  readonly now: Date
  readonly offline: boolean
  readonly onOpen: Act
  readonly onGrow?: ((person: ListedPerson) => Promise<Answer>) | undefined
  readonly onRespond: (person: ListedPerson, yes: boolean) => Promise<Answer>
  readonly onStop: Act
  readonly onRemove: Act
  readonly onBlock: Act
  readonly onLeaf?: Act | undefined
}

/** One person in a list of the grove. */
export function GrovePersonRow({ person, kind, now, offline, ...on }: GrovePersonRowProps) {
  const { name, avatar, about, status } = person
  const snapshot = currentSnapshot(person, now)
  const isPending = kind === 'following' && status === 'pending'
  const waits = { disabled: offline, title: offline ? 'Needs the internet' : undefined }
  const choices: readonly CloudChoice[] =
    kind === 'requests'
      ? [
          { label: 'Let them', variant: 'primary', ...waits, ask: () => on.onRespond(person, true) },
          { label: 'Not now', ...waits, ask: () => on.onRespond(person, false) },
        ]
      : kind === 'followers' && on.onGrow
        ? [{ label: 'Grow with', variant: 'soft', ...waits, ask: () => on.onGrow?.(person) }]
        : []
  return (
    <li className={`row pressable ${styles.row}`}>
      <GroveFace value={avatar} name={name} size={40} />
      <div className={`grow ${styles.words}`}>
        <div className="row">
          {/* Reaches over the whole row. */}
          <button type="button" className={`truncate ${styles.open}`} onClick={() => on.onOpen(person)}>
            <span className="visually-hidden">Open </span>
            {name}
          </button>
          {isPending && <Pill>Requested</Pill>}
        </div>
        {about && <p className="truncate hint">{about}</p>}
      </div>
      {kind === 'following' && !isPending && <WeekDots week={snapshot?.showUpWeek} />}
      {choices.length > 0 && (
        <span className={`row ${styles.choices}`}>
          <CloudChoices choices={choices} />
        </span>
      )}
      <ActionMenu
        label={`More for ${name}`}
        items={[
          { label: 'View', onSelect: () => on.onOpen(person) },
          {
            label: 'Send a leaf',
            hidden: !on.onLeaf || kind === 'requests' || isPending,
            onSelect: () => on.onLeaf?.(person),
          },
          'divider',
          {
            label: isPending ? 'Cancel request' : 'Stop growing with',
            hidden: kind !== 'following',
            disabled: offline,
            onSelect: () => on.onStop(person),
          },
          {
            label: 'Remove from your grove',
            hidden: kind !== 'followers',
            disabled: offline,
            onSelect: () => on.onRemove(person),
          },
          { label: 'Block', danger: true, disabled: offline, onSelect: () => on.onBlock(person) },
        ]}
      />
    </li>
  )
}
