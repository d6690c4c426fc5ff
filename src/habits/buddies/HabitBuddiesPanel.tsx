import { useMemo, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { useAccount } from '@/account/accountStore.tsx'
import { checkinKind, togetherDays, type CheckinDays } from '@bridge/groveRules.ts'
import { checkedInToday, togetherText } from '@/friends/checkins.ts'
import { groveTimeAgo } from '@/friends/groveTimeAgo.ts'
import { GroveFace } from '@/friends/GroveFace.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import { hasBridge, socialApi } from '@/platform/index.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { LogOut } from '@/ui/icons/icons.tsx'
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
      <BuddiesContent habit={habit} />
    </Card>
  )
}

function BuddiesContent({ habit }: { readonly habit: HabitWithStats }) {
  const { available, signedIn, enabled, me } = useGrove()
  const { openAccount } = useAccount()
  const navigate = useNavigate()
  const itemId = habit.shared_habit_id
  const room = useSharedHabitRooms([itemId]).get(itemId ?? '')
  if (!available) return <p>Habit buddies work in the desktop app.</p>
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
        <Button onClick={() => void navigate('/grove')}>Open Grove</Button>
      </>
    )
  }
  if (!itemId) return <p>{whyTogether} Friends see only done, did more or rest day.</p>
  return room ? <Buddies habit={habit} room={room} /> : <p>Loading your buddies…</p>
}

function Buddies({ habit, room }: { readonly habit: HabitWithStats; readonly room: SharedHabitRoom }) {
  const { me, status } = useGrove()
  const confirm = useConfirm()
  const [leaving, setLeaving] = useState(false)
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
          <b>You</b>
          <CheckinDots days={myDays} label="Your last 14 days" />
        </li>
        {others.map(({ userId, name, avatar, status: state }) => (
          <li key={userId} data-left={state === 'left' || undefined}>
            <GroveFace value={avatar} name={name} size={28} />
            {state === 'left' ? (
              <span>{name} left this habit.</span>
            ) : (
              <>
                <b>{name}</b>
                {state === 'invited' ? (
                  <span>Invited</span>
                ) : (
                  <>
                    <CheckinDots days={room.days[userId] ?? {}} label={`${name}'s last 14 days`} />
                    {checkedInToday(room.days[userId] ?? {}) && <span>Checked in today</span>}
                  </>
                )}
              </>
            )}
          </li>
        ))}
      </ul>
      <p>{togetherText(togetherDays(myDays, Object.values(room.days), room.together))}</p>
      {(room.stale || isOffline) && (
        <p className={styles.note}>
          {isOffline && "You're offline. "}
          {room.cachedAt && `Last updated ${groveTimeAgo(room.cachedAt)}.`}
        </p>
      )}
      <Button
        size="sm"
        icon={LogOut}
        disabled={isOffline || leaving}
        title={isOffline ? "You're offline" : undefined}
        onClick={() => void leave()}
      >
        Leave
      </Button>
    </>
  )
}
