import { useRef, useState } from 'react'
import { useGrove } from '@/friends/groveStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import { StepBar } from '@/ui/dialogs/StepBar.tsx'
import type { Goal } from '../goal.ts'
import { useGroveReady } from '../people/useGoalPeople.ts'
import {
  goalDraftOf,
  goalWizardSteps,
  wizardFieldsOf,
  type GoalDraft,
  type WizardStepProps,
} from './goalDraft.ts'
import styles from './GoalWizard.module.css'
import { MilestonesStep } from './MilestonesStep.tsx'
import { WhatStep } from './WhatStep.tsx'
import { WhyStep } from './WhyStep.tsx'

export type GoalWizardProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  /** An answer of false, or a rejection, keeps the dialog open with everything typed. */
  readonly onSave: (draft: GoalDraft) => unknown
  /** The goal to edit; none makes a new one. */
  readonly initialData?: Goal | undefined
  /** The areas in use, to choose from. */
  readonly areas: readonly string[]
}

export const GoalWizard = ({ isOpen, ...props }: GoalWizardProps) =>
  isOpen ? <OpenGoalWizard {...props} /> : null

function OpenGoalWizard({ onClose, onSave, initialData, areas }: Omit<GoalWizardProps, 'isOpen'>) {
  const isNew = initialData === undefined
  const steps = isNew ? goalWizardSteps.create : goalWizardSteps.edit
  const [step, setStep] = useState(0)
  const [fields, setFields] = useState(() => wizardFieldsOf(initialData))
  const title = useRef<HTMLInputElement>(null)
  const isGroveReady = useGroveReady()
  const isOffline = useGrove().status.state === 'offline'

  const hasTitle = fields.title.trim() !== ''
  const isLast = step === steps.length - 1
  const goOn = () => setStep(step + 1)
  const stepProps: WizardStepProps = {
    fields,
    onChange: (change) => setFields((before) => ({ ...before, ...change })),
  }

  const save = () => {
    const draft = goalDraftOf(fields, { isNew, canShare: isGroveReady && !isOffline })
    return draft ? onSave(draft) : false
  }

  return (
    <SavingDialog
      isOpen
      onClose={onClose}
      holds={fields}
      title={isNew ? 'New goal' : 'Edit goal'}
      maxWidth={580}
      initialFocus={title}
      onSave={save}
      canSave={hasTitle}
      onIncomplete={() => {
        setStep(0)
        title.current?.focus()
      }}
      saveLabel={isNew ? 'Create goal' : 'Save'}
      next={isNew && !isLast ? { label: 'Next', onNext: goOn, disabled: !hasTitle } : undefined}
      cancelLabel={null}
      aside={
        <>
          {isNew && step > 0 && <Button onClick={() => setStep(step - 1)}>Back</Button>}
          Ctrl + Enter saves
        </>
      }
    >
      <StepBar
        steps={steps}
        current={step}
        canOpen={(index) => !isNew || index <= step || hasTitle}
        onOpen={setStep}
      />
      <div className={`column ${styles.step}`} data-hue={fields.color}>
        {step === 0 && (
          <WhatStep
            {...stepProps}
            titleRef={title}
            areas={areas}
            friends={isNew && isGroveReady ? { isOffline } : null}
            onEnter={goOn}
          />
        )}
        {step === 1 && <WhyStep {...stepProps} />}
        {step === 2 && <MilestonesStep {...stepProps} />}
      </div>
    </SavingDialog>
  )
}
