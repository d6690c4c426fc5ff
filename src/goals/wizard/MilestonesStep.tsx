import { useRef } from 'react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Plus, X } from '@/ui/icons/icons.tsx'
import { milestonesHint } from './goalDraft.ts'
import type { WizardStepProps } from './goalDraft.ts'
import styles from './GoalWizard.module.css'
import { PlanWithAi } from './PlanWithAi.tsx'

export function MilestonesStep({ fields, onChange }: WizardStepProps) {
  const { milestones, nextMilestone } = fields
  const field = useRef<HTMLInputElement>(null)

  const add = () => {
    const text = nextMilestone.trim()
    if (text) onChange({ milestones: [...milestones, text], nextMilestone: '' })
    field.current?.focus()
  }

  return (
    <>
      <p>Break it into a few milestones. Big goals feel doable in chunks.</p>
      <div>
        <ol className={styles.milestones}>
          {milestones.map((text, index) => (
            // The same words may stand there twice.
            <li key={index}>
              <span className={`centred ${styles.number}`}>{index + 1}</span>
              <span className={`grow ${styles.text}`}>{text}</span>
              <IconButton
                size="sm"
                icon={X}
                label={`Remove ${text}`}
                tooltip={false}
                onClick={() => onChange({ milestones: milestones.toSpliced(index, 1) })}
              />
            </li>
          ))}
        </ol>
        <div className={styles.entry}>
          <span className={`centred ${styles.number}`}>{milestones.length + 1}</span>
          <input
            ref={field}
            autoFocus
            type="text"
            aria-label="Milestone"
            placeholder={
              milestones.length === 0
                ? 'First milestone, e.g. "Finish the design"'
                : 'Next milestone, press Enter'
            }
            autoComplete="off"
            maxLength={100}
            value={nextMilestone}
            onChange={(event) => onChange({ nextMilestone: event.target.value })}
            onKeyDown={(event) => {
              // With Ctrl the dialog has taken the key to save.
              if (event.defaultPrevented || event.key !== 'Enter' || event.nativeEvent.isComposing) return
              event.preventDefault()
              add()
            }}
          />
          <IconButton size="sm" icon={Plus} label="Add milestone" tooltip={false} onClick={add} />
        </div>
        <p className={`hint ${styles.hint}`}>{milestonesHint(milestones.length)}</p>
      </div>
      <PlanWithAi />
    </>
  )
}
