import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Select } from '@/ui/controls/Select.tsx'
import { useSavingDialog } from '@/ui/dialogs/useSaving.ts'
import type { HabitWithStats } from '../habit.ts'
import styles from './HabitBuilder.module.css'
import type { HabitInvite } from './habitDraft.ts'

export function InviteBanner({
  invite,
  habits,
  onLink,
  onDecline,
}: {
  readonly invite: HabitInvite
  readonly habits: readonly HabitWithStats[]
  readonly onLink?: ((habitId: string) => unknown) | undefined
  readonly onDecline?: (() => void) | undefined
}) {
  const [chosen, setChosen] = useState('')
  const { isSaving, save } = useSavingDialog()
  const free = habits.filter((habit) => habit.status === 'active' && !habit.shared_habit_id)
  return (
    <div className={styles.invite}>
      <p>
        <b>{invite.from.name || 'A friend'}</b> invited you to grow this together. Make it yours: set your own
        cue, place and identity. Friends see only your check-ins (done, did more, rest day).
      </p>
      <div className="row">
        {onLink && free.length > 0 && (
          <>
            <Select
              size="sm"
              aria-label="Link one of my habits"
              value={chosen}
              options={[
                { value: '', label: 'Or link one of my habits…' },
                ...free.map(({ id, title }) => ({ value: id, label: title })),
              ]}
              onChange={setChosen}
            />
            <Button size="sm" disabled={!chosen || isSaving} onClick={() => save(() => onLink(chosen))}>
              Link and join
            </Button>
          </>
        )}
        {onDecline && (
          <Button size="sm" variant="quiet" onClick={onDecline}>
            Not now
          </Button>
        )}
      </div>
    </div>
  )
}
