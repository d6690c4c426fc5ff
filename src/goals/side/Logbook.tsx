/*
 * Lists what happened on a goal, each line with a face, a text, any words written along and its
 * age. Lines keep the order they come in, and all ages are measured against the same moment.
 */
import { format } from 'date-fns'
import { Section } from '@/ui/controls/Card.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import type { GoalActivity } from '../goal.ts'
import { goalActivityText, relativeAgo } from '../goalRules.ts'
import { findGoalPerson, type GoalPerson } from '../people/goalPeople.ts'
import { PersonAvatar } from '../people/PersonAvatar.tsx'
import styles from './GoalSidePanel.module.css'

type LogbookProps = {
  /** Newest first. */
  readonly activity: readonly GoalActivity[]
  readonly people: readonly GoalPerson[]
}

export function Logbook({ activity, people }: LogbookProps) {
  const now = useNow()
  return (
    <Section level={3} title="Logbook">
      {activity.length === 0 ? (
        <p className="hint">Your wins on this goal will collect here.</p>
      ) : (
        <ol className={`column ${styles.log}`} aria-label="Logbook" tabIndex={0}>
          {activity.map((line) => {
            // A line from nobody, or a person who is not found, gets the first face in the list,
            // which is mine. The name in bold depends on `actor_id` alone, so lines without one
            // show no name.
            const person = findGoalPerson(people, line.actor_id) ?? people[0]
            // A note can accompany any kind of line, but `text` counts as words only on a line of
            // type `note`.
            const words = line.payload.note || (line.type === 'note' && line.payload.text)
            return (
              <li key={line.id}>
                <PersonAvatar person={person} size={22} />
                <div>
                  <p>
                    {line.actor_id && <b>{person?.name}: </b>}
                    {goalActivityText(line)}
                  </p>
                  {words && <blockquote>{words}</blockquote>}
                  <time className="caption" dateTime={line.created_at} title={exactTime(line.created_at)}>
                    {relativeAgo(line.created_at, now)}
                  </time>
                </div>
              </li>
            )
          })}
        </ol>
      )}
    </Section>
  )
}

/** Lines of partners hold whatever their PC wrote. */
function exactTime(time: string): string | undefined {
  // `format` throws on an invalid date, which would take the whole logbook down; such a line just
  // goes without its tooltip.
  const date = new Date(time)
  return Number.isNaN(date.getTime()) ? undefined : format(date, 'PPp')
}
