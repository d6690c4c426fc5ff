import type { Goal } from '@/goals/goal.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { Select } from '@/ui/controls/Select.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Minus, Plus } from '@/ui/icons/icons.tsx'
import { timesOfDay, weekdayShortNames } from '../habit.ts'
import { HabitGlyph } from '../HabitGlyph.tsx'
import { scheduleLabel } from '../habitSchedule.ts'
import { lowerFirstLetter } from '../habitWords.ts'
import type { StepProps } from './GoodSteps.tsx'
import styles from './HabitBuilder.module.css'
import { draftSentence, habitFieldsOf, type ScheduleType } from './habitDraft.ts'

type WithGoals = StepProps & { readonly goals: readonly Pick<Goal, 'id' | 'title'>[] }

const hints: Readonly<Record<ScheduleType, string>> = {
  daily: 'Daily is easiest to automate. Rest days are still allowed.',
  weekdays: 'Only these days count toward your streak.',
  weekly: 'Any days you like. Your streak counts weeks that hit the target.',
}

export function ScheduleStep({ draft, onChange, goals }: WithGoals) {
  const { scheduleType, days, target } = draft
  const toggleDay = (day: number) =>
    onChange({ days: new Set(days.has(day) ? [...days].filter((each) => each !== day) : [...days, day]) })
  const setTarget = (next: number) => onChange({ target: Math.min(7, Math.max(1, next)) })
  return (
    <>
      <div>
        <p className={styles.label}>How often?</p>
        <Segmented
          label="Schedule"
          value={scheduleType}
          options={[
            { value: 'daily', label: 'Every day' },
            { value: 'weekdays', label: 'Specific days' },
            { value: 'weekly', label: 'Times a week' },
          ]}
          onChange={(next) => onChange({ scheduleType: next })}
        />
        {scheduleType === 'weekdays' && (
          <ChipRow label="Days" className={styles.below}>
            {[1, 2, 3, 4, 5, 6, 0].map((day) => (
              <Chip key={day} selected={days.has(day)} onClick={() => toggleDay(day)}>
                {weekdayShortNames[day]}
              </Chip>
            ))}
          </ChipRow>
        )}
        {scheduleType === 'weekly' && (
          <p className={`row ${styles.stepper}`}>
            <IconButton label="Fewer" icon={Minus} size="sm" onClick={() => setTarget(target - 1)} />
            <b aria-live="polite">{target}</b>
            <IconButton label="More" icon={Plus} size="sm" onClick={() => setTarget(target + 1)} />
            times a week, any days
          </p>
        )}
        <p className={`hint ${styles.hint}`}>{hints[scheduleType]}</p>
      </div>
      <div>
        <p className={styles.label}>Time of day</p>
        <ChipRow label="Time of day">
          {timesOfDay.map(({ id, label, emoji }) => (
            <Chip
              key={id}
              icon={<EmojiIcon e={emoji} />}
              selected={draft.timeOfDay === id}
              onClick={() => onChange({ timeOfDay: id })}
            >
              {label}
            </Chip>
          ))}
        </ChipRow>
      </div>
      {goals.length > 0 && (
        <Field label="Supports a goal?" optional>
          <Select
            value={goals.some(({ id }) => id === draft.goalId) ? draft.goalId : ''}
            options={[
              { value: '', label: 'No goal' },
              ...goals.map(({ id, title }) => ({ value: id, label: title })),
            ]}
            onChange={(goalId) => onChange({ goalId })}
          />
        </Field>
      )}
    </>
  )
}

export function ReviewStep({ draft, path, goals }: WithGoals) {
  const goal = goals.find(({ id }) => id === draft.goalId)
  const when = timesOfDay.find(({ id }) => id === draft.timeOfDay)?.label
  const plan = (draft.tiny || draft.title).trim()
  return (
    <>
      <div className={styles.review}>
        <div className={`row ${styles.title}`}>
          <span className={`centred ${styles.emblem}`}>
            <HabitGlyph emoji={draft.emoji} size={24} />
          </span>
          <div>
            <h4>{draft.title.trim() || 'Your habit'}</h4>
            {draft.identity.trim() && (
              <p className="hint">I&apos;m becoming someone who {lowerFirstLetter(draft.identity.trim())}.</p>
            )}
          </div>
        </div>
        <blockquote className={styles.sentence}>{draftSentence(draft, path) || `I will ${plan}.`}</blockquote>
        <dl>
          <dt>When</dt>
          <dd>
            {scheduleLabel(habitFieldsOf(draft, path))} · {when}
          </dd>
          {draft.full.trim() && (
            <>
              <dt>On good days</dt>
              <dd>{draft.full.trim()}</dd>
            </>
          )}
          {goal && (
            <>
              <dt>Supports</dt>
              <dd>{goal.title}</dd>
            </>
          )}
        </dl>
      </div>
      <p className={`hint ${styles.hint}`}>Missing a day is normal. The rule is simple: never miss twice.</p>
    </>
  )
}
