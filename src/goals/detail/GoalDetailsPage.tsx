/*
 * Shows one goal with its milestones, steps, people and activity, and holds every dialog that can
 * open over it. The address gives an id, useOpenGoal turns it into rows, and the page proper is
 * mounted only when those exist. Data comes down from the stores and hooks; what the page keeps
 * itself is the open dialog, the chosen milestone and whether the goal was deleted. Ids can change
 * while the page is open, so ids kept in its state are looked up through newIds before use.
 */
import { useEffect, useState, type ReactNode } from 'react'
import { Navigate, useLocation, useNavigate, useParams } from 'react-router-dom'
import { InviteSheet } from '@/friends/InviteSheet.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { useCelebration } from '@/ui/celebrations/celebrations.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Plus } from '@/ui/icons/icons.tsx'
import { pageOf } from '@/ui/page/pageOf.ts'
import { WayBack } from '@/ui/page/topBar.tsx'
import { changedFields } from '../changedFields.ts'
import { GoalCoverPicker } from '../covers/picker/GoalCoverPicker.tsx'
import type { GoalListRow, GoalPhase } from '../goal.ts'
import { areasOf } from '../goalLists.ts'
import { currentPhaseIndex, goalColor, goalStatusBucket } from '../goalRules.ts'
import { useGoals } from '../goalsStore.tsx'
import { MilestoneForm } from '../milestones/MilestoneForm.tsx'
import { MilestonePanel } from '../milestones/MilestonePanel.tsx'
import { MilestonePath } from '../milestones/MilestonePath.tsx'
import { useGoalPeople, useGoalSharing } from '../people/useGoalPeople.ts'
import { useGoalActions } from '../useGoalActions.ts'
import type { GoalDraft } from '../wizard/goalDraft.ts'
import { GoalWizard } from '../wizard/GoalWizard.tsx'
import styles from './GoalDetailsPage.module.css'
import { GoalHero } from './GoalHero.tsx'
import { MilestoneReachedDialog } from './MilestoneReachedDialog.tsx'
import { GoalSidePanel } from '../side/GoalSidePanel.tsx'
import { useMilestoneActions } from './useMilestoneActions.ts'
import { useOpenGoal, type Arrival, type NewIds, type OpenGoal } from './useOpenGoal.ts'
import { openAgain, useSharingFlows } from './useSharingFlows.ts'

type WithLinked = {
  /** What stands above the goals holds for one of them, as sections of the side panel. */
  readonly linked: (goal: GoalListRow) => ReactNode
}

/** The page of one goal. Every goal opens a page of its own, which stays when the goal gets another id. */
export function GoalDetailsPage({ linked }: WithLinked) {
  const { id = '' } = useParams()
  // The key decides when the page starts afresh: a new one drops the open dialog and the chosen
  // milestone, while a mere change of id reaches the same page as a prop.
  return <GoalOfAddress key={pageOf(useLocation())} id={id} linked={linked} />
}

function GoalOfAddress({ id, linked }: WithLinked & { readonly id: string }) {
  const { rows, newIds } = useOpenGoal(id)
  // Until the rows are there an empty column holds the place. GoalPage can therefore count on a
  // goal from its first render on.
  return rows ? (
    <GoalPage {...rows} newIds={newIds} linked={linked} />
  ) : (
    <div className={`column ${styles.page}`} />
  )
}

/** What is open over the page. */
type OpenDialog =
  | { readonly kind: 'cover' | 'invite' }
  | { readonly kind: 'edit'; readonly opened: GoalListRow }
  | { readonly kind: 'milestone'; readonly milestone: GoalPhase | null }
  | { readonly kind: 'reached'; readonly milestone: GoalPhase }

/**
 * The rows of the open goal are spread into these props, next to the ids that have changed since.
 */
type GoalPageProps = WithLinked & OpenGoal & { readonly newIds: NewIds }

function GoalPage({ goal, milestones, steps, activity, newIds, linked }: GoalPageProps) {
  const navigate = useNavigate()
  const { goals, updateGoal, addMilestone, editMilestone, finishMilestone } = useGoals()
  const { pathname, state } = useLocation() as Arrival
  const isInviting = state?.invite === true
  // Read only at the first render, so clearing the flag below does not close the dialog. The
  // invite sheet itself is rendered once the goal is shared and sharing is ready, and until then
  // this state just waits.
  const [dialog, setDialog] = useState<OpenDialog | null>(isInviting ? { kind: 'invite' } : null)
  // Once, not at every return to the page.
  useEffect(() => {
    // Replaces the history entry with one that has no state. Otherwise coming back to it would
    // mount the page with the invitation open again.
    if (isInviting) void navigate(pathname, { replace: true })
  }, [isInviting, pathname, navigate])
  const closeDialog = () => setDialog(null)
  // May hold an id that has been replaced since; the render below brings it up to date.
  const [selectedId, setSelectedId] = useState<string | null>(null)
  // Becomes true only through remove, and then the page gives way to the list of goals. The
  // redirect replaces this entry, so going back does not lead to the deleted goal.
  const [isDeleted, setIsDeleted] = useState(false)

  const sharing = useGoalSharing(goal)
  const people = useGoalPeople(goal, sharing)
  const { shared: isShared } = sharing
  // The flows do not open the invitation themselves but ask for it here, so it shares the single
  // dialog state and replaces whatever else was open.
  const flows = useSharingFlows({ goal, sharing, onInvite: () => setDialog({ kind: 'invite' }) })

  // The offer to mark the goal achieved needs the active bucket and at least one milestone;
  // without the second condition, zero done of zero would count as finished.
  const bucket = goalStatusBucket(goal)
  const current = currentPhaseIndex(milestones)
  // A milestone stays chosen until it goes away.
  const idNow = (id: string) => newIds.get(id) ?? id
  // Falls back to the current milestone, or to the first if the index is below zero. With an empty
  // list the result is undefined, and the page shows the invitation to add one.
  const selected =
    milestones.find(({ id }) => selectedId && id === idNow(selectedId)) ?? milestones[Math.max(0, current)]
  // Set during render, so React renders again before anything with the old id is shown. It settles
  // after one pass: if a was replaced by b, b is stored and then maps to itself. An id that is no
  // longer in the list gives way to the fallback in the same manner.
  if ((selected?.id ?? null) !== selectedId) setSelectedId(selected?.id ?? null)

  /** One that a dialog was opened with. */
  const asNow = (milestone: GoalPhase): GoalPhase => ({
    ...milestone,
    id: idNow(milestone.id),
    goal_id: goal.id,
    shared_id: goal.shared_id,
  })

  const { changeGoalStatus, confirmDeleteGoal } = useGoalActions()
  const { triggerCelebration } = useCelebration()
  const { tasksById, actions } = useMilestoneActions({
    goal,
    steps,
    milestones,
    // Editing and finishing only open a dialog here; the store is called when that dialog is
    // confirmed.
    onEdit: (milestone) => setDialog({ kind: 'milestone', milestone }),
    onFinish: (milestone) => setDialog({ kind: 'reached', milestone }),
  })

  const saveGoal = ({ fields }: GoalDraft) => {
    // Narrows the type as well: only the edit dialog carries the goal it was opened with.
    if (dialog?.kind !== 'edit') return false
    // Compared with the goal as it was when the wizard opened, not as it is now. A value that
    // arrived in the meantime is then not mistaken for an edit and written back.
    const changes = changedFields(dialog.opened, fields)
    // Undefined means the deadline was left alone. A deadline cleared to null is still a change,
    // and it is passed on with a date_changed entry.
    return changes.deadline === undefined
      ? updateGoal(goal.id, changes)
      : updateGoal(goal.id, changes, { type: 'date_changed', payload: { deadline: fields.deadline } })
  }

  // Runs when the dialog for a reached milestone is confirmed. Choosing the next one and
  // celebrating both wait for the store to succeed; on failure the page stays as it was and the
  // caller gets false.
  const finish = async (milestone: GoalPhase, note: string) => {
    // The first unfinished one in list order, which may also stand before the one just finished.
    // If there is none, the finished milestone stays chosen.
    const next = milestones.find(({ id, status }) => id !== milestone.id && status !== 'completed')
    if (!(await finishMilestone(milestone, note))) return false
    if (next) setSelectedId(next.id)
    triggerCelebration('goals', goal.title)
    return true
  }

  // The answer of the confirmation goes straight into isDeleted, so a false leaves the page
  // standing. Its other choice moves the goal to someday instead of deleting it.
  const remove = () =>
    void confirmDeleteGoal(
      goal,
      { milestones: goal.total_phases, steps: goal.total_steps },
      { label: 'Move to someday', onSelect: () => void changeGoalStatus(goal, 'someday') },
    ).then(setIsDeleted)

  // Null marks a milestone that does not exist yet. The same form serves for adding and editing,
  // and its save chooses between them by this value.
  const newMilestone = () => setDialog({ kind: 'milestone', milestone: null })
  // It may once have been on its way to friends, where its page would look for it.
  if (isDeleted) return <Navigate to="/goals" replace />

  return (
    <div className={`column ${styles.page}`} data-hue={goalColor(goal)}>
      <WayBack onClick={() => void navigate('/goals')}>Goals & Projects</WayBack>
      <GoalHero
        goal={goal}
        people={people}
        isShared={isShared}
        onEdit={() => setDialog({ kind: 'edit', opened: goal })}
        onCover={() => setDialog({ kind: 'cover' })}
        onWhy={(why) => updateGoal(goal.id, { why })}
        onSetStatus={(status) => void changeGoalStatus(goal, status)}
        onDelete={remove}
        onStopSharing={sharing.ready && sharing.amOwner && !sharing.ended ? flows.panel?.onStop : undefined}
      />

      {sharing.ready && sharing.ended && (
        <div role="status" dir="ltr" className={`row ${styles.banner}`}>
          {sharing.ended.byName} stopped sharing this goal. Keep a copy? {openAgain}
          <span>
            <Button
              size="sm"
              variant="primary"
              disabled={flows.busy}
              onClick={() => void flows.keepEndedGoal()}
            >
              Keep a copy
            </Button>
            <Button size="sm" disabled={flows.busy} onClick={() => void flows.dropEndedGoal()}>
              Remove from this PC
            </Button>
          </span>
        </div>
      )}
      {bucket === 'active' && milestones.length > 0 && goal.completed_phases === milestones.length && (
        <div role="status" className={`row ${styles.banner}`}>
          <EmojiIcon e="🎉" size={20} />
          Every milestone is done. Mark this goal achieved?
          <Button size="sm" variant="primary" onClick={() => void changeGoalStatus(goal, 'achieved')}>
            Mark achieved
          </Button>
        </div>
      )}

      {milestones.length > 0 && (
        <MilestonePath
          milestones={milestones}
          steps={steps}
          currentIndex={current}
          selectedId={selectedId}
          onSelect={setSelectedId}
          onAdd={newMilestone}
        />
      )}

      <div className={styles.columns}>
        {selected ? (
          <MilestonePanel
            milestone={selected}
            index={milestones.indexOf(selected)}
            count={milestones.length}
            steps={steps.filter((step) => step.phase_id === selected.id)}
            people={people}
            shared={isShared}
            tasksById={tasksById}
            actions={actions}
          />
        ) : (
          <EmptyState
            className={styles.start}
            icon={<EmojiIcon e="🗺️" size={24} />}
            title="Map the road"
            text="Break this goal into 3 to 6 milestones: checkpoints you can see. Then add small steps to the first one."
            action={
              <Button variant="primary" icon={Plus} onClick={newMilestone}>
                Add the first milestone
              </Button>
            }
          />
        )}
        <GoalSidePanel
          goal={goal}
          people={people}
          sharing={flows.panel}
          activity={activity}
          linked={linked(goal)}
        />
      </div>

      <GoalWizard
        isOpen={dialog?.kind === 'edit'}
        onClose={closeDialog}
        onSave={saveGoal}
        initialData={goal}
        areas={areasOf(goals)}
      />
      <GoalCoverPicker
        isOpen={dialog?.kind === 'cover'}
        goal={goal}
        hue={goalColor(goal)}
        onClose={closeDialog}
        onSave={(cover, cover_pos) => updateGoal(goal.id, { cover, cover_pos })}
      />
      <MilestoneForm
        isOpen={dialog?.kind === 'milestone'}
        milestone={dialog?.kind === 'milestone' ? dialog.milestone : null}
        onClose={closeDialog}
        onSave={async (fields) => {
          if (dialog?.kind !== 'milestone') return false
          // The dialog keeps the milestone as it was when opened. Its id and those of its goal may
          // have been replaced since, so they are renewed before the store is asked to change it.
          if (dialog.milestone) return editMilestone(asNow(dialog.milestone), fields)
          const added = await addMilestone(goal.id, fields)
          // A milestone just added becomes the chosen one. When the store answers null the choice
          // stays and the form is told false.
          if (added) setSelectedId(added.id)
          return added !== null
        }}
      />
      {dialog?.kind === 'reached' && (
        <MilestoneReachedDialog
          milestone={asNow(dialog.milestone)}
          people={people}
          onClose={closeDialog}
          onFinish={(note) => finish(asNow(dialog.milestone), note)}
        />
      )}
      {isShared && sharing.ready && (
        <InviteSheet
          isOpen={dialog?.kind === 'invite'}
          onClose={closeDialog}
          goal={goal}
          members={sharing.members}
        />
      )}
    </div>
  )
}
