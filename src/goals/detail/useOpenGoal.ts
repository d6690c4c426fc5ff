import { useEffect, useMemo, useState } from 'react'
import { useLocation, useNavigate } from 'react-router-dom'
import { useFreshGrove } from '@/friends/useFreshGrove.ts'
import type { GoalActivity, GoalListRow, GoalPhase, GoalStep } from '../goal.ts'
import { logbookOf } from '../goalLists.ts'
import { goalService } from '../goalService.ts'
import { useGoals } from '../goalsStore.tsx'
import { useNewStep } from '../milestones/typedSteps.ts'

/** For a goal that another PC has shared: Grove looks for it every few seconds, and may have no network. */
const longestMoveMs = 30_000

export type OpenGoal = {
  readonly goal: GoalListRow
  readonly milestones: readonly GoalPhase[]
  readonly steps: readonly GoalStep[]
  readonly activity: readonly GoalActivity[]
}

export type Arrival = {
  readonly pathname: string
  readonly state: {
    /** The address under which the page was opened, when its goal has moved since. */
    readonly openedAs?: string
    /** Whoever has just created the goal to share it wants to invite somebody. */
    readonly invite?: boolean
  } | null
}

/** Of milestones, by their former ones. */
export type NewIds = ReadonlyMap<string, string | undefined>

/**
 * The goal of an address with its rows, which get new ids when it is shared and when it becomes a copy, here or on another
 * of the person's PCs. Its page goes with it, and stays as it was until the goal has come.
 */
export function useOpenGoal(id: string) {
  const navigate = useNavigate()
  const { pathname, state } = useLocation() as Arrival
  const isOwn = (row: { readonly goal_id: string }) => row.goal_id === id
  const goal = useGoals(({ goals }) => goals.find((one) => one.id === id))
  const milestones = useGoals((value) => value.milestones.filter(isOwn))
  const steps = useGoals((value) => value.steps.filter(isOwn))
  const activity = useGoals((value) => logbookOf(id, value.activity))
  const rows = useMemo(
    (): OpenGoal | null => (goal ? { goal, milestones, steps, activity } : null),
    [goal, milestones, steps, activity],
  )
  const [open, setOpen] = useState({ rows, newIds: new Map() as NewIds })
  if (rows && rows !== open.rows) {
    const { rows: former, newIds } = open
    const hasMoved = former && former.goal.id !== id
    setOpen({
      rows,
      newIds: hasMoved
        ? new Map(former.milestones.map((one, place) => [one.id, milestones[place]?.id]))
        : newIds,
    })
  }

  const others = useGoals(({ goals, loading }) => (goal || loading ? null : goals))
  useFreshGrove(others !== null)
  const shown = open.rows?.milestones.length
  useEffect(() => {
    if (!others) return
    let isCurrent = true
    const goOn = async (isLate: boolean) => {
      const later = await goalService.laterIds(id)
      if (!isCurrent) return
      const heir = others.find((other) => later.includes(other.id))
      // What another PC has shared comes without its milestones first.
      if (heir && (isLate || !shown || heir.total_phases > 0)) {
        useNewStep.move(id, heir.id)
        await navigate(`/goals/${heir.id}`, { replace: true, state: { openedAs: pathname, ...state } })
      } else if (isLate || later.length === 0 || shown === undefined)
        await navigate('/goals', { replace: true })
    }
    void goOn(false)
    const timer = setTimeout(() => void goOn(true), longestMoveMs)
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [others, id, shown, pathname, state, navigate])
  return open
}
