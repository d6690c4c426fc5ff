import { useMemo } from 'react'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { HabitGlyph } from '../HabitGlyph.tsx'
import { replacementIdeas } from '../library/replacementIdeas.ts'
import { BuilderText } from './BuilderText.tsx'
import type { StepProps } from './GoodSteps.tsx'
import styles from './HabitBuilder.module.css'

type Trigger = { readonly trigger: string }

export const UrgeStep = ({
  draft,
  onChange,
  onNext,
  trigger,
  onTrigger,
}: StepProps & Trigger & { readonly onTrigger: (text: string) => void }) => (
  <>
    <Field label="When I feel the urge to…">
      <BuilderText
        autoFocus
        placeholder="scroll my phone in bed"
        maxLength={80}
        value={draft.cue}
        onChange={(cue) => onChange({ cue })}
        onEnter={onNext}
      />
    </Field>
    <Field
      label={
        <>
          What usually sets it off? <span className={styles.optional}>(optional, just for you)</span>
        </>
      }
      hint="Habits are hard to delete, but easy to replace. The urge stays; what you do with it changes. Pellmora never tracks the bad habit, only the good one you swap in."
    >
      <BuilderText
        placeholder="Boredom, stress, being tired…"
        maxLength={80}
        value={trigger}
        onChange={onTrigger}
      />
    </Field>
  </>
)

export function ReplacementStep({ draft, onChange, onNext, trigger }: StepProps & Trigger) {
  const ideas = useMemo(() => replacementIdeas(`${draft.cue} ${trigger}`), [draft.cue, trigger])
  const replace = (title: string) => onChange({ title, tiny: title })
  return (
    <>
      <p className={styles.lead}>
        When the urge to <b>{draft.cue.trim() || '…'}</b> hits, what will you do instead?
      </p>
      <ChipRow label="Ideas">
        {ideas.map((text) => (
          <Chip key={text} selected={text === draft.title} onClick={() => replace(text)}>
            {text}
          </Chip>
        ))}
      </ChipRow>
      <div className={`row ${styles.title}`}>
        <span className={`centred ${styles.emblem}`}>
          <HabitGlyph emoji={draft.emoji} size={24} />
        </span>
        <BuilderText
          placeholder="Or write your own"
          aria-label="Replacement habit"
          maxLength={60}
          value={draft.title}
          onChange={replace}
          onEnter={onNext}
        />
      </div>
      <Field
        label="I'm becoming someone who…"
        optional
        hint="Pick something that takes under two minutes and fits where the urge usually happens."
      >
        <BuilderText
          placeholder="handles stress well"
          maxLength={80}
          value={draft.identity}
          onChange={(identity) => onChange({ identity })}
        />
      </Field>
    </>
  )
}
