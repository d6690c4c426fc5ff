import { useEffect, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { BUDDY_CAP, GOAL_CAP } from '@bridge/groveRules.ts'
import type { SharedMember, SocialAnswers } from '@bridge/grove.ts'
import { socialApi } from '@/platform/index.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useCloseWithCare } from '@/ui/dialogs/useCloseWithCare.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { GroveFace } from './GroveFace.tsx'
import { useGrove } from './groveStore.tsx'
import styles from './InviteSheet.module.css'
import { OfflineLine } from './OfflineLine.tsx'
import { buddyRoomLeft, goalRoomLeft, inviteCandidates } from './rooms.ts'

type Shareable =
  | { readonly goal: { readonly title: string; readonly shared_id: string | null }; readonly habit?: never }
  | {
      readonly habit: { readonly id: string; readonly title: string; readonly shared_habit_id: string | null }
      readonly goal?: never
    }

export type InviteSheetProps = Shareable & {
  readonly isOpen: boolean
  readonly onClose: () => void
  /** Missing while nobody shares the habit yet. */
  readonly members?: readonly SharedMember[]
}

const noMembers: readonly SharedMember[] = []
const onlyMe = [{ userId: '', status: 'active' }] as const

function reasonText(error: string | undefined, isGoal: boolean): string {
  switch (error) {
    case 'limit':
      return isGoal ? 'A shared goal holds 8 people.' : 'A habit buddy group holds 4 people.'
    case 'not_allowed':
      return 'They need to grow with you, and you with them, first.'
    case 'offline':
      return "You're offline."
    default:
      return 'Could not invite.'
  }
}

type Results = SocialAnswers['invite']['results']

/** Invites friends to keep a habit or to work on a goal together. Each opening starts clean. */
export const InviteSheet = ({ isOpen, ...props }: InviteSheetProps) =>
  isOpen ? <OpenInviteSheet {...props} /> : null

function OpenInviteSheet({ goal, habit, members = noMembers, onClose }: Omit<InviteSheetProps, 'isOpen'>) {
  const { status, lists, reloadLists } = useGrove()
  const navigate = useNavigate()
  const { run, isBusy } = useInFlight()
  const [ticked, setTicked] = useState<readonly string[]>([])
  const [error, setError] = useState('')
  useEffect(() => void reloadLists(), [reloadLists])

  const isGoal = goal !== undefined
  const cap = isGoal ? GOAL_CAP : BUDDY_CAP
  const room = (isGoal ? goalRoomLeft : buddyRoomLeft)(members.length > 0 ? members : onlyMe)
  const candidates = inviteCandidates(lists, members)
  // The lists may change while the sheet is open.
  const chosen = ticked.filter((id) => candidates.some(({ userId }) => userId === id)).slice(0, room)
  const isOffline = status.state === 'offline'
  const isSending = isBusy()
  const nameOf = (userId: string) => candidates.find((person) => person.userId === userId)?.name ?? 'them'

  const close = useCloseWithCare(onClose, chosen, false, isSending)

  const choose = (userId: string, isChosen: boolean) =>
    setTicked(isChosen ? [...chosen, userId] : chosen.filter((id) => id !== userId))

  /** Null when the habit could not be shared, which has then been told. */
  async function itemToJoin(): Promise<string | null> {
    const known = goal ? goal.shared_id : habit?.shared_habit_id
    if (known || !habit) return known ?? null
    const answer = await socialApi.shareHabit(habit.id)
    if (answer.ok) return answer.itemId
    setError(answer.error.message || 'Could not start sharing. Try again in a moment.')
    return null
  }

  function tell(results: Results): void {
    const invited = results.filter((result) => result.status)
    if (invited.length > 0) {
      const names = invited.map(({ userId }) => nameOf(userId)).join(', ')
      toastSink()?.(`Invited ${names}. They choose whether to join.`, 'success')
      onClose()
      return
    }
    setError(
      results.map(({ userId, error: code }) => `${nameOf(userId)}: ${reasonText(code, isGoal)}`).join(' '),
    )
  }

  const send = () =>
    run(async () => {
      setError('')
      const itemId = await itemToJoin()
      if (!itemId) return
      const answer = await socialApi.invite(itemId, chosen)
      if (answer.ok) tell(answer.results)
      else setError(answer.error.message || 'The invite did not go out. Try again in a moment.')
    })

  return (
    <Modal
      isOpen
      onClose={close}
      size="sm"
      title={isGoal ? 'Invite friends' : 'Invite a friend'}
      footer={
        <>
          <Button onClick={close}>Cancel</Button>
          <Button
            variant="primary"
            disabled={chosen.length === 0 || isSending || isOffline}
            title={isOffline ? "You're offline" : undefined}
            onClick={() => void send()}
          >
            {isSending ? 'Sending…' : chosen.length > 1 ? `Invite ${chosen.length} friends` : 'Send invite'}
          </Button>
        </>
      }
    >
      <div className={styles.sheet}>
        <p>
          {goal
            ? `Work on “${goal.title}” together. Invited friends see its milestones, steps, why and logbook, and can tick steps off.`
            : `Grow “${habit?.title}” together. Friends see only your check-ins on this habit: done, did more, or rest day.`}{' '}
          Up to {cap} people, you included.
        </p>
        {isOffline && (
          <OfflineLine>
            You&apos;re offline. Inviting needs the network; everything else works as usual.
          </OfflineLine>
        )}
        {candidates.length === 0 ? (
          <p className={styles.nobody}>
            No one to invite yet. People show up here when you grow with each other.{' '}
            <button
              type="button"
              onClick={() => {
                onClose()
                void navigate('/grove')
              }}
            >
              Open Grove
            </button>
          </p>
        ) : (
          <ul className={styles.people}>
            {candidates.map(({ userId, name, avatar }) => {
              const isChosen = chosen.includes(userId)
              return (
                <li key={userId}>
                  <Checkbox
                    label={`Invite ${name}`}
                    checked={isChosen}
                    disabled={!isChosen && chosen.length >= room}
                    onChange={(on) => choose(userId, on)}
                  >
                    <GroveFace value={avatar} name={name} size={30} />
                    <span>{name}</span>
                  </Checkbox>
                </li>
              )
            })}
          </ul>
        )}
        <p className="hint">
          {room} {room === 1 ? 'place' : 'places'} left.
        </p>
        {error && (
          <p role="alert" className={styles.error}>
            {error}
          </p>
        )}
      </div>
    </Modal>
  )
}
