import { useMemo, useState } from 'react'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { ColorSwatches } from '@/ui/controls/ColorSwatches.tsx'
import { EmojiChoices } from '@/ui/controls/EmojiChoices.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { ChevronDown, ChevronUp } from '@/ui/icons/icons.tsx'
import { habitColors } from '../habit.ts'
import { HabitGlyph } from '../HabitGlyph.tsx'
import { habitEmojis } from '../library/habitLibrary.ts'
import { suggestIdentities } from '../library/identityIdeas.ts'
import { BuilderText } from './BuilderText.tsx'
import styles from './HabitBuilder.module.css'
import { draftSentence, timeOfDayForTime, type HabitDraft, type HabitPath } from './habitDraft.ts'

export type StepProps = {
  readonly draft: HabitDraft
  readonly path: HabitPath
  readonly onChange: (change: Partial<HabitDraft>) => void
  readonly onNext: () => void
}

export function IdentityStep({ draft, onChange, onNext }: StepProps) {
  const { top, more } = useMemo(
    () => suggestIdentities([draft.title, draft.tiny, draft.full].join(' ')),
    [draft.title, draft.tiny, draft.full],
  )
  const [chosen, setChosen] = useState<boolean | null>(null)
  const expanded = chosen ?? more.includes(draft.identity)
  return (
    <>
      <Field
        label="I'm becoming someone who…"
        hint="Every check-in is a vote for the person you want to be. Optional, but it helps habits stick."
      >
        <BuilderText
          autoFocus
          placeholder="reads every day"
          maxLength={80}
          value={draft.identity}
          onChange={(identity) => onChange({ identity })}
          onEnter={onNext}
        />
      </Field>
      <ChipRow label="Identity ideas">
        {[...top, ...(expanded ? more : [])].map((text) => (
          <Chip key={text} selected={text === draft.identity} onClick={() => onChange({ identity: text })}>
            {text}
          </Chip>
        ))}
        {more.length > 0 && (
          <Chip icon={expanded ? ChevronUp : ChevronDown} onClick={() => setChosen(!expanded)}>
            {expanded ? 'Fewer ideas' : 'More ideas'}
          </Chip>
        )}
      </ChipRow>
    </>
  )
}

export const HabitStep = ({ draft, onChange, onNext }: StepProps) => (
  <>
    <div className={`row ${styles.title}`}>
      <span className={`centred ${styles.emblem}`}>
        <HabitGlyph emoji={draft.emoji} size={24} />
      </span>
      <BuilderText
        autoFocus
        placeholder="Habit name, e.g. Read"
        aria-label="Habit name"
        maxLength={60}
        value={draft.title}
        onChange={(title) => onChange({ title })}
      />
    </div>
    <Field
      label="Two-minute version"
      hint="So easy you can't say no. This is what a check-in counts. Showing up is the habit; the rest grows."
    >
      <BuilderText
        placeholder="Read 1 page"
        maxLength={80}
        value={draft.tiny}
        onChange={(tiny) => onChange({ tiny })}
        onEnter={onNext}
      />
    </Field>
    <Field label="Full version" optional>
      <BuilderText
        placeholder="Read for 20 minutes"
        maxLength={80}
        value={draft.full}
        onChange={(full) => onChange({ full })}
      />
    </Field>
    <div className={styles.look} role="group" aria-label="Icon and color">
      <p className={styles.label}>Icon and color</p>
      <EmojiChoices emojis={habitEmojis} value={draft.emoji} onChange={(emoji) => onChange({ emoji })} />
      <ColorSwatches colors={habitColors} value={draft.color} onChange={(color) => onChange({ color })} />
    </div>
  </>
)

export function CueStep({ draft, path, onChange, ideas }: StepProps & { readonly ideas: readonly string[] }) {
  const isTimed = draft.cueType === 'time'
  const sentence = draftSentence(draft, path)
  return (
    <>
      <Segmented
        label="Cue type"
        value={isTimed ? 'time' : 'after'}
        options={[
          { value: 'after', label: 'After something I already do' },
          { value: 'time', label: 'At a set time' },
        ]}
        onChange={(cueType) => onChange({ cueType })}
      />
      {isTimed ? (
        <Field label="At…">
          <DateTimePicker
            mode="time"
            ariaLabel="Time"
            placeholder={draft.timeLabel}
            value={draft.time}
            onChange={(time) => onChange({ time, timeLabel: '', timeOfDay: timeOfDayForTime(time) })}
          />
        </Field>
      ) : (
        <>
          <Field
            label="After I…"
            hint="Habit stacking: an existing routine is the most reliable reminder there is."
          >
            <BuilderText
              autoFocus
              placeholder="pour my morning coffee"
              maxLength={80}
              value={draft.cue}
              onChange={(cue) => onChange({ cue })}
            />
          </Field>
          <ChipRow label="Routines">
            {ideas.slice(0, 14).map((cue) => (
              <Chip key={cue} selected={cue === draft.cue} onClick={() => onChange({ cue })}>
                {cue}
              </Chip>
            ))}
          </ChipRow>
        </>
      )}
      <Field label="Where?" optional>
        <BuilderText
          placeholder="at my desk"
          maxLength={60}
          value={draft.place}
          onChange={(place) => onChange({ place })}
        />
      </Field>
      {sentence && <blockquote className={styles.sentence}>{sentence}</blockquote>}
    </>
  )
}
