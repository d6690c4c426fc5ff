/*
 * Draws the first step of the evening routine, either as the saved list with an Edit button or as
 * a form with the lines to fill in. It holds no state: the plan decides which of the two appears
 * and receives what is typed, while saving goes through the parent, which also tells when it is
 * busy.
 */
import type { KeyboardEvent } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Pencil } from '@/ui/icons/icons.tsx'
import styles from './EveningRoutineDialog.module.css'
import type { usePlan } from './usePlan.ts'

type PlanStepProps = {
  readonly plan: ReturnType<typeof usePlan>
  readonly isBusy: boolean
  readonly onSave: () => void
}

/** Enter leads from a written line to the next one. On an empty one, and on the last, it saves. */
function leadOn(event: KeyboardEvent<HTMLFormElement>): void {
  // While an input method is composing, Enter confirms the word and must not move the focus.
  if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
  const lines = [...event.currentTarget.querySelectorAll('input')]
  const line = lines.find((field) => field === event.target)
  // Empty text or a missing next line makes this falsy, and the browser then submits the form.
  // With 'Buy bread' in line one, Enter goes to line two; a second Enter there, with nothing
  // typed, saves.
  const next = line?.value.trim() && lines[lines.indexOf(line) + 1]
  // A held key is stopped even where there is no next line, or its repeats would run through the
  // lines and submit.
  if (next || event.repeat) event.preventDefault()
  if (next && !event.repeat) next.focus()
}

export function PlanStep({ plan, isBusy, onSave }: PlanStepProps) {
  if (!plan.isOpen)
    return (
      <>
        <ol className={styles.plan}>
          {plan.titles.map((title, index) => (
            <li key={`${index} ${title}`}>{title}</li>
          ))}
        </ol>
        <p>
          Saved in Tasks as tomorrow&apos;s focus. You&apos;ll see them in Today&apos;s Focus tomorrow
          morning.
        </p>
        <Button size="sm" icon={Pencil} onClick={plan.edit}>
          Edit
        </Button>
      </>
    )
  return (
    <form
      className={styles.lines}
      onKeyDown={leadOn}
      onSubmit={(event) => {
        // Without this the browser would send the form and load the page again.
        event.preventDefault()
        // Enter can ask for a save with nothing written, so the lines are checked here as well as
        // on the button.
        if (plan.hasPicks) onSave()
      }}
    >
      <p>Writing them down means you don&apos;t have to keep remembering them tonight.</p>
      {plan.lines.map((line, slot) => (
        <TextInput
          key={slot}
          aria-label={`Top ${slot + 1} for tomorrow`}
          placeholder={slot === 0 ? 'The most important thing tomorrow' : 'And…'}
          maxLength={120}
          value={line}
          onChange={(text) => plan.write(slot, text)}
        />
      ))}
      <div className={styles.buttons}>
        <Button type="submit" size="sm" variant="soft" busy={isBusy} disabled={!plan.hasPicks}>
          {plan.hasPlan ? 'Update the list' : 'Save for tomorrow'}
        </Button>
        {plan.hasPlan && (
          <Button size="sm" variant="quiet" onClick={plan.cancel}>
            Cancel
          </Button>
        )}
      </div>
    </form>
  )
}
