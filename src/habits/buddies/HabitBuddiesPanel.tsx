import { useMemo, useState, type ReactNode } from 'react'
import { useNavigate } from 'react-router-dom'
import { checkinKind, type CheckinDays } from '@bridge/groveRules.ts'
import type { SharedMember } from '@bridge/grove.ts'
import { useAccount } from '@/account/accountStore.tsx'
import { dayKey } from '@/dates/dates.ts'
import { checkedInToday, togetherText } from '@/friends/checkins.ts'
import { GroveFace } from '@/friends/GroveFace.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import { TimeAgo } from '@/friends/TimeAgo.tsx'
import { InviteSheet } from '@/friends/InviteSheet.tsx'
import { LeafDialog } from '@/friends/LeafDialog.tsx'
import { OfflineLine } from '@/friends/OfflineLine.tsx'
import { hasBridge, socialApi } from '@/platform/index.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { Leaf, LogOut, UserPlus } from '@/ui/icons/icons.tsx'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import styles from '../detail/HabitDetail.module.css'
import type { HabitWithStats } from '../habit.ts'
import { habitLogsByDay } from '../habitDays.ts'
import { CheckinDots } from './CheckinDots.tsx'
import buddyStyles from './HabitBuddies.module.css'
import type { SharedHabitRoom } from './sharedRooms.ts'
import { useSharedHabitRooms } from './useSharedHabitRooms.ts'

const whyTogether =
  "Habits shared with a friend last longer: you see each other's check-ins and cheer each other on."

/** The friends with whom a habit is kept. */
export function HabitBuddiesPanel({ habit }: { readonly habit: HabitWithStats }) {
  const { available } = useGrove()
  // Where there is no Grove to join, nothing of it is shown.
  if (!available && hasBridge()) return null
  return (
    <Card as="section" className={styles.panel}>
      <h2>Habit buddies</h2>
      {available ? <WithGrove habit={habit} /> : <p>Habit buddies work in the desktop app.</p>}
    </Card>
  )
}

/** What has to come first: an account, Grove switched on, a Grove card. */
function WithGrove({ habit }: { readonly habit: HabitWithStats }) {
  const { signedIn, enabled, me } = useGrove()
  const { openAccount } = useAccount()
  const navigate = useNavigate()
  if (!signedIn) {
    return (
      <>
        <p>{whyTogether} Grove needs a free account; everything else in Pellmora works without one.</p>
        <div className={buddyStyles.actions}>
          <Button onClick={() => openAccount('signup')}>Create account</Button>
          <Button variant="quiet" onClick={() => openAccount('signin')}>
            Sign in
          </Button>
        </div>
      </>
    )
  }
  if (!enabled) return <p>Grove is paused. Turn it on in Settings to grow habits with friends.</p>
  if (!me) {
    return (
      <>
        <p>Choose how friends see you first, then you can invite someone.</p>
        <div className={buddyStyles.actions}>
          <Button onClick={() => void navigate('/grove')}>Open Grove</Button>
        </div>
      </>
    )
  }
  return <BuddiesAndInvite habit={habit} />
}

/** The sheet stays open while the habit becomes a shared one under it. */
function BuddiesAndInvite({ habit }: { readonly habit: HabitWithStats }) {
  const isOffline = useGrove().status.state === 'offline'
  const itemId = habit.shared_habit_id
  const room = useSharedHabitRooms([itemId]).get(itemId ?? '')
  const [isInviting, setIsInviting] = useState(false)
  const canInvite = !itemId || (room !== undefined && room.item.amOwner && room.room > 0)
  const invite = canInvite && (
    <Button
      size="sm"
      icon={UserPlus}
      disabled={isOffline}
      title={isOffline ? "You're offline" : undefined}
      onClick={() => setIsInviting(true)}
    >
      {itemId ? 'Invite another friend' : 'Invite a friend'}
    </Button>
  )
  return (
    <>
      {!itemId && (
        <>
          <p>{whyTogether} Friends see only done, did more or rest day.</p>
          <div className={buddyStyles.actions}>{invite}</div>
          {isOffline && (
            <OfflineLine>You&apos;re offline. Inviting waits until you&apos;re back.</OfflineLine>
          )}
        </>
      )}
      {itemId && !room && <p>Loading your buddies…</p>}
      {itemId && room && <Buddies habit={habit} room={room} invite={invite} />}
      <InviteSheet
        isOpen={isInviting}
        onClose={() => setIsInviting(false)}
        habit={habit}
        {...(room && { members: room.members })}
      />
    </>
  )
}

type BuddyRowProps = {
  readonly member: SharedMember
  readonly days: CheckinDays
  readonly onLeaf: () => void
}

function BuddyRow({ member: { name, avatar, status }, days, onLeaf }: BuddyRowProps) {
  const note = status === 'invited' ? 'Invited' : checkedInToday(days) && 'Checked in today'
  return (
    <li data-left={status === 'left' || undefined}>
      <GroveFace value={avatar} name={name} size={28} />
      {status === 'left' ? (
        <span dir="ltr" className="truncate">
          {name} left this habit.
        </span>
      ) : (
        <span className={`truncate ${buddyStyles.who}`}>
          <b className="truncate">{name}</b>
          {note && <small className="caption">{note}</small>}
        </span>
      )}
      {status === 'active' && (
        <>
          <CheckinDots days={days} label={`${name}'s last 14 days`} />
          <IconButton
            label={`Send ${name} a leaf`}
            title="Send a leaf"
            tooltip={false}
            icon={Leaf}
            size="sm"
            onClick={onLeaf}
          />
        </>
      )}
    </li>
  )
}

type BuddiesProps = {
  readonly habit: HabitWithStats
  readonly room: SharedHabitRoom
  readonly invite: ReactNode
}

function Buddies({ habit, room, invite }: BuddiesProps) {
  const { me, status } = useGrove()
  const confirm = useConfirm()
  const [leaving, setLeaving] = useState(false)
  const [leafFor, setLeafFor] = useState<SharedMember | null>(null)
  const isOffline = status.state === 'offline'
  const myDays = useMemo(
    (): CheckinDays =>
      Object.fromEntries([...habitLogsByDay(habit)].map(([day, kind]) => [day, checkinKind(kind)])),
    [habit],
  )
  const others = room.members.filter(
    (member) => !member.isMe && member.status !== 'removed' && member.status !== 'declined',
  )

  async function leave(): Promise<void> {
    const agreed = await confirm({
      title: 'Leave this buddy habit?',
      body: 'Your habit stays as your own, with every check-in. Your partners will see that you left.',
      confirmLabel: 'Leave',
      cancelLabel: 'Stay',
    })
    if (!agreed) return
    setLeaving(true)
    const answer = await socialApi.leave(room.item.id, false)
    setLeaving(false)
    if (!answer.ok) {
      toastSink()?.(answer.error.message || 'Could not leave. Try again in a moment.', 'error')
      return
    }
    toastSink()?.('You left. This habit is yours again.', 'success')
  }

  return (
    <>
      <ul className={buddyStyles.people}>
        <li>
          <GroveFace value={me?.avatar} name={me?.displayName ?? 'You'} size={28} />
          <b className="truncate">You</b>
          <CheckinDots days={myDays} label="Your last 14 days" />
        </li>
        {others.map((member) => (
          <BuddyRow
            key={member.userId}
            member={member}
            days={room.days[member.userId] ?? {}}
            onLeaf={() => setLeafFor(member)}
          />
        ))}
      </ul>
      <p>{togetherText(room.together)}</p>
      {(room.stale || isOffline) && (
        <p className="caption">
          {isOffline && "You're offline. "}
          {room.cachedAt && (
            <>
              Last updated <TimeAgo time={room.cachedAt} />.
            </>
          )}
        </p>
      )}
      <div className={buddyStyles.actions}>
        {invite}
        <Button
          size="sm"
          variant="quiet"
          icon={LogOut}
          disabled={isOffline || leaving}
          title={isOffline ? "You're offline" : undefined}
          onClick={() => void leave()}
        >
          Leave
        </Button>
      </div>
      <LeafDialog
        person={leafFor}
        isOpen={leafFor !== null}
        onClose={() => setLeafFor(null)}
        kind="checkin"
        targetId={`habit-${room.item.id}-${dayKey()}`}
      />
    </>
  )
}
