import { addDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { TextArea } from '@/ui/controls/TextInput.tsx'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import { goalHorizons } from '../goalRules.ts'
import { targetDayHint, type WizardStepProps } from './goalDraft.ts'
import styles from './GoalWizard.module.css'

export function WhyStep({ fields, onChange }: WizardStepProps) {
  const { why, day, horizon } = fields
  const choose = (id: string | null, next: string) => onChange({ horizon: id, day: next })

  return (
    <>
      <Field
        label="Why does this matter to you?"
        hint="Goals with a reason survive the boring middle. You'll see this line every time you open the goal."
      >
        <TextArea
          autoFocus
          rows={3}
          maxLength={200}
          placeholder="So I can… / Because…"
          value={why}
          onChange={(next) => onChange({ why: next })}
        />
      </Field>

      <div>
        <p className={styles.label}>When do you want it done?</p>
        <ChipRow label="When do you want it done?" className={styles.dates}>
          {goalHorizons.map(({ id, label, days }) => (
            <Chip
              key={id}
              selected={horizon === id}
              onClick={() => choose(id, dayKey(addDays(new Date(), days)))}
            >
              {label}
            </Chip>
          ))}
          <Chip selected={day === ''} onClick={() => choose(null, '')}>
            No date
          </Chip>
          <DateTimePicker
            mode="date"
            ariaLabel="Pick a date"
            placeholder="Pick a date"
            value={day}
            onChange={(next) => choose(null, next)}
          />
        </ChipRow>
        <p className={`hint ${styles.hint}`}>{targetDayHint(day)}</p>
      </div>
    </>
  )
}
