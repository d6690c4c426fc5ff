import { useCallback, useEffect, useRef, useState } from 'react'
import { useSearchParams } from 'react-router-dom'
import { useGrove } from '@/friends/groveStore.tsx'
import { socialApi } from '@/platform/index.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import type { HabitInvite } from '../builder/habitDraft.ts'
import type { NewHabit } from '../habit.ts'
import { useHabits } from '../habitsStore.tsx'

const notJoined = 'Could not join. Try again in a moment.'
/** The cloud may have let me join all the same. */
const unanswered: readonly string[] = ['offline', 'unavailable', 'unknown']

/** The invitation that the page's address names. */
export function useHabitInvite() {
  const { inbox, inboxLoaded, declineInvite } = useGrove()
  const { createHabit, deleteHabit } = useHabits()
  const [query, setQuery] = useSearchParams()
  const wanted = query.get('invite')
  const [wasInvited, setWasInvited] = useState(false)
  if (wanted !== null && !wasInvited) setWasInvited(true)
  const invite =
    inbox.find(
      (item): item is HabitInvite =>
        item.kind === 'invite' && item.itemKind === 'habit' && item.itemId === wanted,
    ) ?? null

  const drop = useCallback(
    () =>
      setQuery(
        (current) => {
          current.delete('invite')
          return current
        },
        { replace: true },
      ),
    [setQuery],
  )
  const isGone = wanted !== null && inboxLoaded && invite === null
  useEffect(() => {
    if (!isGone) return
    toastSink()?.('That invite is no longer there.', 'info')
    drop()
  }, [isGone, drop])

  /** The habit of a try that got no answer. It stays, unless the next try replaces it. */
  const inDoubt = useRef<{ readonly itemId: string; readonly habitId: string } | null>(null)

  async function join(fields: NewHabit | null, existingId?: string): Promise<boolean> {
    if (!invite) return false
    if (inDoubt.current?.itemId === invite.itemId) await deleteHabit(inDoubt.current.habitId)
    inDoubt.current = null
    const made = fields && !existingId ? await createHabit(fields) : null
    const answer = await socialApi.respondInvite(invite.itemId, true, existingId ?? made ?? undefined)
    if (!answer.ok) {
      if (made && unanswered.includes(answer.error.code))
        inDoubt.current = { itemId: invite.itemId, habitId: made }
      else if (made) await deleteHabit(made)
      toastSink()?.(answer.error.message || notJoined, 'error')
      return false
    }
    toastSink()?.(`You're growing this with ${invite.from.name || 'your friend'} now.`, 'success')
    drop()
    return true
  }

  return {
    invite,
    /** At any moment of this visit, also before the invitation itself is at hand. */
    wasInvited,
    drop,
    join: (fields: NewHabit) => join(fields),
    link: (habitId: string) => join(null, habitId),
    async decline() {
      if (invite) await declineInvite(invite)
      drop()
    },
  }
}
