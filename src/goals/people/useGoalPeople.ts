/*
 * Joins what Grove knows about a shared goal with my own profile, giving pages both the sharing
 * state and the list of people. Each answer about members is kept together with the id it was
 * asked for, and becomes a state only while that id is still the one in use. The list of people is
 * built from that state, or from one the page already holds, with me in front.
 */
import { useCallback, useEffect, useMemo, useState } from 'react'
import type { MembersAnswer } from '@bridge/grove.ts'
import { useGrove } from '@/friends/groveStore.tsx'
import { useFreshGrove } from '@/friends/useFreshGrove.ts'
import { onSocialChanged, socialApi } from '@/platform/index.ts'
import { useProfile } from '@/settings/profile.tsx'
import type { Goal } from '../goal.ts'
import {
  goalPeopleOf,
  goalSharingState,
  personOfProfile,
  type GoalPerson,
  type GoalSharingState,
} from './goalPeople.ts'

type SharedGoal = Pick<Goal, 'shared_id'>

export function useGroveReady(): boolean {
  const { available, enabled, me } = useGrove()
  return available && enabled && me !== null
}

/**
 * A refused request becomes null, which the state shows like an answer that has not come yet: no
 * members and no free places.
 */
async function askMembers(itemId: string): Promise<MembersAnswer | null> {
  const answer = await socialApi.members(itemId)
  return answer.ok ? answer : null
}

export type GoalSharing = GoalSharingState & { readonly reload: () => Promise<void> }

/** Who shares the goal, read again whenever Grove hears of a change. */
export function useGoalSharing(goal: SharedGoal | null | undefined): GoalSharing {
  const { available, signedIn, status } = useGrove()
  const ready = useGroveReady()
  const [answer, setAnswer] = useState<{ readonly of: string; readonly info: MembersAnswer | null } | null>(
    null,
  )
  const sharedId = goal?.shared_id || null
  // Without Grove or a sign-in nothing is asked, but the state below is still built from
  // `sharedId`, so the goal goes on counting as shared.
  const itemId = available && signedIn ? sharedId : null
  const { lastRefreshedAt } = status
  useFreshGrove(itemId !== null)

  useEffect(() => {
    if (!itemId) return
    // An answer that comes after the goal has changed or the page has closed is dropped.
    let isCurrent = true
    const load = () =>
      void askMembers(itemId).then((info) => {
        if (isCurrent) setAnswer({ of: itemId, info })
      })
    load()
    const stop = onSocialChanged(({ parts }) => {
      if (parts.includes('members') || parts.includes('goals')) load()
    })
    return () => {
      isCurrent = false
      stop()
    }
  }, [itemId, lastRefreshedAt])

  const reload = useCallback(async () => {
    if (itemId) setAnswer({ of: itemId, info: await askMembers(itemId) })
  }, [itemId])

  // The answer of the goal that was shown before says nothing about this one.
  const info = answer && answer.of === itemId ? answer.info : null
  return useMemo(
    () => ({ ...goalSharingState(sharedId, ready, info), reload }),
    [sharedId, ready, info, reload],
  )
}

export function useCurrentUserPerson(): GoalPerson {
  const { name, photo, color } = useProfile().profile
  return useMemo(() => personOfProfile({ name, photo, color }), [name, photo, color])
}

/** A page that knows the sharing state already passes it on, so that it is asked for once. */
export function useGoalPeople(
  goal: SharedGoal | null | undefined,
  known?: GoalSharingState,
): readonly GoalPerson[] {
  const me = useCurrentUserPerson()
  // Hooks must run on each render, so a known state is handled by passing null, which asks for
  // nothing.
  const own = useGoalSharing(known ? null : goal)
  const { shared, members } = known ?? own
  return useMemo(() => goalPeopleOf({ shared, members }, me), [shared, members, me])
}
