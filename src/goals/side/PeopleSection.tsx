import type { SharedMember } from '@bridge/grove.ts'
import { countLabel } from '@/dates/dates.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Section } from '@/ui/controls/Card.tsx'
import { LogOut, Share2, UserMinus, UserPlus } from '@/ui/icons/icons.tsx'
import { nameAmongOthers, type GoalPerson, type GoalSharingState } from '../people/goalPeople.ts'
import { PersonAvatar } from '../people/PersonAvatar.tsx'
import styles from './GoalSidePanel.module.css'

/** Somebody who takes part or has been asked to. */
export type SharingRow = SharedMember & { readonly photo: string | null }

export type SharingPanelState = Pick<
  GoalSharingState,
  'shared' | 'ready' | 'amOwner' | 'ended' | 'room' | 'cap' | 'stale'
> & {
  readonly offline: boolean
  /** Grove is switched off. */
  readonly paused: boolean
  /** A request is on its way. */
  readonly busy: boolean
  /**
   * Unlike the list of people, which holds only those who take part now, these include open
   * invitations, so an owner can take one back.
   */
  readonly rows: readonly SharingRow[]
  readonly onShare: () => void
  readonly onInvite: () => void
  readonly onLeave: () => void
  readonly onRemove: (row: SharingRow) => void
  readonly onStop: () => void
}

const goalRoleLabels = { owner: 'Owner', member: 'Member', invited: 'Invited' } as const

/**
 * An invitation outranks the role: somebody invited as a member reads "Invited" until the status
 * changes.
 */
const roleOf = ({ role, status }: SharingRow): string =>
  status === 'invited'
    ? goalRoleLabels.invited
    : role === 'owner'
      ? goalRoleLabels.owner
      : goalRoleLabels.member

/**
 * Being offline outranks a stale list: with both set, only the offline sentence follows the one
 * about places.
 */
export function sharingHint({
  amOwner,
  room,
  cap,
  offline,
  stale,
}: Pick<SharingPanelState, 'amOwner' | 'room' | 'cap' | 'offline' | 'stale'>): string {
  const who = amOwner
    ? `${countLabel(room, 'place')} left (up to ${cap} people).`
    : 'Only the owner can invite people.'
  if (offline) return `${who} You're offline: you can keep working; changes go up when you're back.`
  return stale ? `${who} Last known list.` : who
}

const pausedHint =
  'Grove is paused: you can keep working; your changes reach the others when you turn it on again.'

type PeopleSectionProps = {
  readonly people: readonly GoalPerson[]
  readonly sharing: SharingPanelState | null
}

/**
 * `sharing` being null and `shared` being false both lead to the plain list, but only the second
 * gets the share button. On a shared goal the actions need Grove to be ready and the sharing not
 * to have ended; the paused hint depends on neither.
 */
export function PeopleSection({ people, sharing }: PeopleSectionProps) {
  return (
    <Section level={3} title="People">
      {sharing?.shared ? (
        <>
          <Members people={people} sharing={sharing} />
          {sharing.paused && <p className="hint">{pausedHint}</p>}
          {sharing.ready && !sharing.ended && <SharedActions {...sharing} />}
        </>
      ) : (
        <>
          <ul className={`column ${styles.people}`}>
            {people.map((person) => (
              <PersonRow key={person.id ?? ''} person={person} role={goalRoleLabels.owner} />
            ))}
          </ul>
          {sharing && <ShareAction {...sharing} />}
        </>
      )}
    </Section>
  )
}

function Members({ people, sharing }: { readonly sharing: SharingPanelState } & PeopleSectionProps) {
  // Relies on the list putting me first.
  const [me] = people
  return (
    <ul className={`column ${styles.people}`}>
      {sharing.rows.map((row) => {
        // My own row is drawn from my profile, so a new name or photo shows here without waiting
        // for Grove. Partners are drawn from their rows, whose `userId` serves as the person's id.
        const person = row.isMe && me ? me : { id: row.userId, ...row }
        // Only the owner can remove people, never themselves, and only while the sharing is alive.
        // When offline or busy the button stays visible but disabled, so the row does not jump.
        return (
          <PersonRow key={row.userId} person={person} role={roleOf(row)}>
            {sharing.amOwner && !row.isMe && !sharing.ended && sharing.ready && (
              <IconButton
                label={`Remove ${row.name}`}
                icon={UserMinus}
                size="sm"
                disabled={sharing.offline || sharing.busy}
                onClick={() => sharing.onRemove(row)}
              />
            )}
          </PersonRow>
        )
      })}
    </ul>
  )
}

type PersonRowProps = {
  readonly person: GoalPerson
  readonly role: string
  readonly children?: React.ReactNode
}

/**
 * `children` is the place for a row's own button; a goal that is not shared leaves it empty.
 */
const PersonRow = ({ person, role, children }: PersonRowProps) => (
  <li className="row">
    <PersonAvatar person={person} size={30} />
    <span className={`truncate grow ${styles.name}`}>{nameAmongOthers(person)}</span>
    <small>{role}</small>
    {children}
  </li>
)

/**
 * The tooltip sits on the wrapper because a disabled button may not react to the pointer. The hint
 * below says the same to those who do not hover.
 */
const ShareAction = ({ offline, busy, onShare }: SharingPanelState) => (
  <>
    <span title={offline ? "You're offline. Sharing needs the network." : undefined}>
      <Button size="sm" icon={Share2} disabled={offline || busy} onClick={onShare}>
        Share with friends
      </Button>
    </span>
    {offline && <p className="hint">You're offline. Sharing waits until you're back.</p>}
  </>
)

/**
 * Leaving is open to everybody who takes part. Inviting needs the owner and a free place, so with
 * `room` at 0 that button disappears, while "Stop sharing" stays for the owner.
 */
function SharedActions(sharing: SharingPanelState) {
  const { amOwner, room, offline, busy, onInvite, onLeave, onStop } = sharing
  const off = { size: 'sm', disabled: offline || busy } as const
  return (
    <>
      <div className="wrap" title={offline ? "You're offline" : undefined}>
        {amOwner && room > 0 && (
          <Button {...off} icon={UserPlus} onClick={onInvite}>
            Invite friends
          </Button>
        )}
        <Button {...off} icon={LogOut} onClick={onLeave}>
          Leave
        </Button>
        {amOwner && (
          <Button {...off} onClick={onStop}>
            Stop sharing
          </Button>
        )}
      </div>
      <p className="hint">{sharingHint(sharing)}</p>
    </>
  )
}
