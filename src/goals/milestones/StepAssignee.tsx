/*
 * Offers the people of a goal, and nobody, as a menu for who takes a step. The assignee is looked
 * up from the step's id, shown on the trigger and ticked by object identity, so the choices must
 * contain that very object.
 */
import { User } from '@/ui/icons/icons.tsx'
import { ActionMenu } from '@/ui/menus/ActionMenu.tsx'
import type { GoalStep } from '../goal.ts'
import { findGoalPerson, nameAmongOthers, type GoalPerson } from '../people/goalPeople.ts'
import styles from './StepRow.module.css'

type StepAssigneeProps = {
  readonly step: Pick<GoalStep, 'title' | 'assignee_id'>
  /** Me first. */
  readonly people: readonly GoalPerson[]
  /**
   * An empty string takes the step from everybody. Null is a person's own id, that of the user,
   * and so must not be used for nobody.
   */
  readonly onChange: (id: string | null) => void
}

const nameOf = (person: GoalPerson | null) => (person ? nameAmongOthers(person) : 'Nobody')

export function StepAssignee({ step, people, onChange }: StepAssigneeProps) {
  const assignee = findGoalPerson(people, step.assignee_id)
  // Null heads the list as "Nobody". An assignee who is not among `people` is added at the end,
  // since otherwise no entry would be ticked.
  const choices = [null, ...people, ...(assignee && !people.includes(assignee) ? [assignee] : [])]
  return (
    <ActionMenu
      align="left"
      label={`Assign "${step.title}": ${nameOf(assignee)}`}
      triggerClassName={`${styles.fact} ${styles.assignee}`}
      triggerIcon={
        <>
          <User size={14} />
          <span className="truncate" data-set={assignee ? true : undefined}>
            {nameOf(assignee)}
          </span>
        </>
      }
      items={choices.map((person) => ({
        label: nameOf(person),
        checked: person === assignee,
        // Choosing again what stands is no change, and must not win over a partner's.
        onSelect: () => person !== assignee && onChange(person ? person.id : ''),
      }))}
    />
  )
}
