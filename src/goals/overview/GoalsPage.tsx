import { dayKey } from '@/dates/dates.ts'
import { useCallback, useMemo, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { useStored } from '@/store/storedValue.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { CouldNotRead } from '@/ui/controls/EmptyState.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { BarChart3, LayoutGrid, Plus, X } from '@/ui/icons/icons.tsx'
import { useMoreOnScroll } from '@/ui/page/useMoreOnScroll.ts'
import { useNow } from '@/ui/page/useNow.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { GoalListRow, GoalStatus, GoalStep } from '../goal.ts'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { areasOf, goalBuckets, nextStepByGoal } from '../goalLists.ts'
import { activeGoalNudgeLimit } from '../goalRules.ts'
import { useGoals } from '../goalsStore.tsx'
import { useGoalActions } from '../useGoalActions.ts'
import { GoalWizard } from '../wizard/GoalWizard.tsx'
import { GoalCard, type GoalCardActions } from './GoalCard.tsx'
import { GoalsEmptyState } from './GoalsEmptyState.tsx'
import styles from './GoalsPage.module.css'
import { goalsTab, goalsView, nudgeHiddenOn } from './goalsPageValues.ts'
import { GoalTimeline } from './GoalTimeline.tsx'
import { useGoalCreation } from './useGoalCreation.ts'
import { WeekStrip } from './WeekStrip.tsx'

const goalTabs = [
  { id: 'active', label: 'Active' },
  { id: 'someday', label: 'Someday' },
  { id: 'achieved', label: 'Achieved' },
] as const satisfies readonly { readonly id: GoalStatus; readonly label: string }[]

const views = [
  { value: 'cards', label: 'Cards', icon: LayoutGrid },
  { value: 'timeline', label: 'Timeline', icon: BarChart3 },
] as const

const mostChips = 3
const allAreas = 'All'

function useCardActions(): GoalCardActions {
  const navigate = useNavigate()
  const showToast = useToast()?.showToast
  const { changeGoalStatus, confirmDeleteGoal } = useGoalActions()
  const completeStep = useGoals((value) => value.completeStep)
  return useMemo(() => {
    const onSetStatus = async (goal: GoalListRow, status: GoalStatus) => {
      if (!(await changeGoalStatus(goal, status)) || status === 'achieved') return
      showToast?.(
        status === 'someday' ? 'Moved to Someday. It will wait for you.' : 'Back in Active.',
        'success',
      )
    }
    return {
      onOpen: (id) => void navigate(`/goals/${id}`),
      onCompleteStep: (step) => void completeStep(step),
      onSetStatus: (goal, status) => void onSetStatus(goal, status),
      onDelete: (goal) =>
        void confirmDeleteGoal(
          goal,
          { milestones: goal.total_phases, steps: goal.total_steps },
          { label: 'Move to Someday', onSelect: () => void onSetStatus(goal, 'someday') },
        ),
    }
  }, [navigate, showToast, changeGoalStatus, confirmDeleteGoal, completeStep])
}

export function GoalsPage() {
  const { goals, milestones, steps, loading, error, refreshGoals } = useGoals()
  const [tab, setTab] = useStored(goalsTab)
  const [view, setView] = useStored(goalsView)
  const [chosenArea, setArea] = useState(allAreas)
  const [wizardOpen, setWizardOpen] = useState(false)
  const actions = useCardActions()
  const createGoal = useGoalCreation()

  const buckets = useMemo(() => goalBuckets(goals), [goals])
  const areas = useMemo(() => areasOf(goals), [goals])
  const next = useMemo(() => nextStepByGoal({ goals, milestones, steps }), [goals, milestones, steps])
  // The last goal of an area may have gone, and its chip with it.
  const area = areas.length > 1 && areas.includes(chosenArea) ? chosenArea : allAreas
  const shown = area === allAreas ? buckets[tab] : buckets[tab].filter((goal) => goal.category === area)
  const chips = buckets.active
    .flatMap((goal) => {
      const step = next.get(goal.id)
      return step ? [{ goal, step }] : []
    })
    .slice(0, mostChips)
  const openWizard = useCallback(() => setWizardOpen(true), [])

  return (
    <div className={`column ${styles.page}`}>
      <PageHeader title="Goals & Projects" note="Plan the big things here. Do the steps in Tasks.">
        <Button variant="primary" icon={Plus} onClick={openWizard}>
          New goal
        </Button>
      </PageHeader>

      {buckets.active.length > 0 && <WeekStrip steps={steps} next={chips} {...actions} />}

      <div className={`wrap ${styles.toolbar}`}>
        <Segmented
          tabs
          label="Goal status"
          value={tab}
          options={goalTabs.map(({ id, label }) => ({ value: id, label, count: buckets[id].length }))}
          onChange={setTab}
        />
        {areas.length > 1 && (
          <ChipRow label="Area" className={styles.areas}>
            {[allAreas, ...areas].map((name) => (
              <Chip key={name} selected={name === area} onClick={() => setArea(name)}>
                {name}
              </Chip>
            ))}
          </ChipRow>
        )}
        <Segmented label="View" value={view} options={views} onChange={setView} className={styles.view} />
      </div>

      {error && goals.length === 0 ? (
        <CouldNotRead what="Your goals" onRetry={refreshGoals} />
      ) : shown.length === 0 ? (
        !loading && <GoalsEmptyState tab={tab} hasAny={goals.length > 0} onNew={openWizard} />
      ) : view === 'timeline' ? (
        <GoalTimeline goals={shown} milestones={milestones} onOpen={actions.onOpen} />
      ) : (
        <GoalCards
          key={`${tab} ${area}`}
          goals={shown}
          next={next}
          onNew={tab === 'active' ? openWizard : undefined}
          {...actions}
        />
      )}

      {tab === 'active' && buckets.active.length > activeGoalNudgeLimit && (
        <Nudge count={buckets.active.length} />
      )}

      <GoalWizard
        isOpen={wizardOpen}
        onClose={() => setWizardOpen(false)}
        onSave={createGoal}
        areas={areas}
      />
    </div>
  )
}

type GoalCardsProps = GoalCardActions & {
  readonly goals: readonly GoalListRow[]
  readonly next: ReadonlyMap<string, GoalStep>
  readonly onNew: (() => void) | undefined
}

/** As many as a large window shows. */
const firstCards = 8

function GoalCards({ goals, next, onNew, ...actions }: GoalCardsProps) {
  const { count, end } = useMoreOnScroll(goals.length, firstCards)
  return (
    <div className={styles.cards}>
      {goals.slice(0, count).map((goal) => (
        <GoalCard key={goal.id} goal={goal} nextStep={next.get(goal.id)} {...actions} />
      ))}
      {onNew && (
        <button type="button" className={`row ${styles.new}`} onClick={onNew}>
          <Plus size={20} />
          New goal
        </button>
      )}
      <span ref={end} />
    </div>
  )
}

function Nudge({ count }: { readonly count: number }) {
  const [hiddenOn, setHiddenOn] = useStored(nudgeHiddenOn)
  const today = dayKey(useNow())
  if (hiddenOn === today) return null
  return (
    <div className={`row ${styles.nudge}`}>
      <p>
        You have {count} active goals. People make more progress on fewer. Move one to <b>Someday</b> from its
        ⋯ menu?
      </p>
      <IconButton label="Hide for today" icon={X} size="sm" onClick={() => setHiddenOn(today)} />
    </div>
  )
}
