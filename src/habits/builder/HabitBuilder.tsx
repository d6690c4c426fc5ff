import { useEffect, useMemo, useRef, useState } from 'react'
import { goalStatusBucket } from '@/goals/goalRules.ts'
import { useGoals } from '@/goals/goalsStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { focusableIn } from '@/ui/dialogs/focusable.ts'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import { StepBar } from '@/ui/dialogs/StepBar.tsx'
import type { HabitWithStats, NewHabit } from '../habit.ts'
import { ReplacementStep, UrgeStep } from './BadSteps.tsx'
import { CueStep, HabitStep, IdentityStep, type StepProps } from './GoodSteps.tsx'
import styles from './HabitBuilder.module.css'
import {
  canSaveDraft,
  cueSuggestions,
  draftFromHabit,
  emptyHabitDraft,
  habitBuilderSteps,
  habitFieldsOf,
  inviteHabitDraft,
  isStepValid,
  libraryHabitDraft,
  wordsOfDraft,
  type HabitDraft,
  type HabitInvite,
  type HabitPath,
} from './habitDraft.ts'
import { InviteBanner } from './InviteBanner.tsx'
import { PathChooser } from './PathChooser.tsx'
import { ReviewStep, ScheduleStep } from './PlanSteps.tsx'

export type HabitBuilderProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  /** An answer of exactly false, or a rejection, keeps the builder open with everything typed. */
  readonly onSave: (fields: NewHabit) => unknown
  /** The habit to edit. */
  readonly initialData?: HabitWithStats | null | undefined
  /** Opens the habit to edit where it can be made smaller. */
  readonly easier?: boolean | undefined
  readonly otherHabits: readonly HabitWithStats[]
  readonly onOpenIntro?: () => void
  /** A friend's invitation that becomes a habit of one's own. */
  readonly invite?: HabitInvite | null | undefined
  readonly onLinkExisting?: (habitId: string) => unknown
  readonly onDeclineInvite?: () => void
}

const cueStep = habitBuilderSteps.good.indexOf('Cue')
const sizeSteps = {
  good: habitBuilderSteps.good.indexOf('Habit'),
  bad: habitBuilderSteps.bad.indexOf('Replacement'),
}

/** Another habit or invite begins anew. */
export const HabitBuilder = ({ isOpen, ...props }: HabitBuilderProps) =>
  isOpen ? <OpenBuilder key={props.initialData?.id ?? props.invite?.itemId ?? ''} {...props} /> : null

type Start = { readonly draft: HabitDraft; readonly path: HabitPath | null; readonly step: number }

function startOf({
  initialData: habit,
  invite,
  easier,
}: Pick<HabitBuilderProps, 'initialData' | 'invite' | 'easier'>): Start {
  if (habit) {
    const path = habit.cue_type === 'urge' ? 'bad' : 'good'
    return { draft: draftFromHabit(habit), path, step: easier ? sizeSteps[path] : 0 }
  }
  if (invite) return { draft: inviteHabitDraft(invite), path: 'good', step: cueStep }
  return { draft: emptyHabitDraft, path: null, step: 0 }
}

function OpenBuilder({
  onClose,
  onSave,
  initialData,
  easier,
  otherHabits,
  onOpenIntro,
  invite,
  onLinkExisting,
  onDeclineInvite,
}: Omit<HabitBuilderProps, 'isOpen'>) {
  const isEdit = Boolean(initialData)
  const isJoin = !isEdit && Boolean(invite)
  const [{ draft, path, step }, setState] = useState(() => startOf({ initialData, invite, easier }))
  const [trigger, setTrigger] = useState('')
  const { goals: allGoals } = useGoals()
  const ownGoal = initialData?.goal_id
  const goals = useMemo(
    () => allGoals.filter((goal) => goalStatusBucket(goal) === 'active' || goal.id === ownGoal),
    [allGoals, ownGoal],
  )
  const cues = useMemo(() => cueSuggestions(otherHabits, initialData?.id), [otherHabits, initialData])

  const change = (fields: Partial<HabitDraft>) =>
    setState((state) => ({ ...state, draft: { ...state.draft, ...fields } }))
  const goTo = (next: number) => setState((state) => ({ ...state, step: next }))
  const choosePath = (next: HabitPath) =>
    setState((state) => ({
      path: next,
      step: 0,
      draft:
        next === 'bad'
          ? { ...state.draft, cueType: 'urge', emoji: '🔁', color: 'violet' }
          : // What was typed as an urge is no routine.
            { ...state.draft, ...(state.draft.cueType === 'urge' && { cueType: 'after', cue: '' }) },
    }))

  const stepBox = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // Enter in a field leads on and takes the field away with the focus in it.
    if (stepBox.current && document.activeElement === document.body) focusableIn(stepBox.current)[0]?.focus()
  }, [step])

  const steps: readonly string[] = path ? habitBuilderSteps[path] : []
  const name = path && habitBuilderSteps[path][step]
  const isLast = step === steps.length - 1
  const canSave = canSaveDraft(draft, path)
  const isValid = Boolean(name) && isStepValid(name!, draft)
  const goOn = () => {
    if (isValid && !isLast) goTo(step + 1)
  }
  const goBack = (close: () => void) => {
    if (step > 0) goTo(step - 1)
    else if (isJoin) close()
    else setState((state) => ({ ...state, path: null }))
  }

  const stepProps: StepProps = { draft, path: path ?? 'good', onChange: change, onNext: goOn }
  const title = isEdit
    ? 'Edit habit'
    : invite
      ? 'Join a habit buddy'
      : path === 'bad'
        ? 'Break a bad habit'
        : 'New habit'

  const isSkip = name === 'Identity' && !draft.identity.trim()
  return (
    <SavingDialog
      isOpen
      onClose={onClose}
      holds={isEdit ? [{ ...draft, days: [...draft.days] }, trigger] : [wordsOfDraft(draft), trigger]}
      title={title}
      maxWidth={600}
      canSave={canSave}
      onSave={() => (path ? onSave(habitFieldsOf(draft, path)) : false)}
      saveLabel={path === null ? null : isEdit ? 'Save' : isJoin ? 'Join this habit' : 'Start this habit'}
      cancelLabel={null}
      next={
        isEdit || isLast
          ? undefined
          : {
              label: isSkip ? 'Skip' : 'Next',
              isSkip,
              onNext: goOn,
              disabled: !isValid,
            }
      }
      aside={path && !isEdit && ((close) => <Button onClick={() => goBack(close)}>Back</Button>)}
    >
      <div className={styles.builder} data-hue={draft.color}>
        {isJoin && invite && (
          <InviteBanner
            invite={invite}
            habits={otherHabits}
            onLink={onLinkExisting}
            onDecline={onDeclineInvite}
          />
        )}
        {path === null ? (
          <PathChooser
            onPath={choosePath}
            onLibrary={(row) => setState({ draft: libraryHabitDraft(row), path: 'good', step: cueStep })}
            onOpenIntro={onOpenIntro}
          />
        ) : (
          <>
            <StepBar
              steps={steps}
              current={step}
              canOpen={(index) => isEdit || index <= step}
              onOpen={goTo}
            />
            <div ref={stepBox} className={`column ${styles.step}`}>
              {name === 'Identity' && <IdentityStep {...stepProps} />}
              {name === 'Habit' && <HabitStep {...stepProps} />}
              {name === 'Cue' && <CueStep {...stepProps} ideas={cues} />}
              {name === 'Urge' && <UrgeStep {...stepProps} trigger={trigger} onTrigger={setTrigger} />}
              {name === 'Replacement' && <ReplacementStep {...stepProps} trigger={trigger} />}
              {name === 'Schedule' && <ScheduleStep {...stepProps} goals={goals} />}
              {name === 'Review' && <ReviewStep {...stepProps} goals={goals} />}
            </div>
          </>
        )}
      </div>
    </SavingDialog>
  )
}
