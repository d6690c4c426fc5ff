import type { GoalStep } from '../goal.ts'
import { findGoalPerson, type GoalPerson } from '../people/goalPeople.ts'
import styles from './StepRow.module.css'

type StepAssigneeProps = {
  readonly step: Pick<GoalStep, 'title' | 'assignee_id'>
  readonly people: readonly GoalPerson[]
  readonly onChange: (id: string | null) => void
}

/** The choice list holds texts only; "nobody" is stored as the empty one, so "me" needs a text of its own. */
const meValue = 'me:'

export function StepAssignee({ step, people, onChange }: StepAssigneeProps) {
  const assignee = findGoalPerson(people, step.assignee_id)
  const [me, ...partners] = people
  const others = assignee?.left ? [...partners, assignee] : partners
  return (
    <select
      className={styles.assignee}
      aria-label={`Assign "${step.title}"`}
      value={step.assignee_id ?? meValue}
      onChange={(event) => onChange(event.target.value === meValue ? null : event.target.value)}
    >
      <option value="">Nobody</option>
      <option value={meValue}>{me && me.name !== 'You' ? `${me.name} (you)` : 'You'}</option>
      {others.map((person) => (
        <option key={person.id} value={person.id ?? ''}>
          {person.name}
        </option>
      ))}
    </select>
  )
}
