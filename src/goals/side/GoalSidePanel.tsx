import { format } from 'date-fns'
import type { HabitWithStats } from '@/habits/habit.ts'
import { HabitGlyph } from '@/habits/HabitGlyph.tsx'
import type { LinkedNote } from '@/notes/notesService.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Card, Section } from '@/ui/controls/Card.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { usePainted } from '@/ui/page/usePainted.ts'
import type { GoalActivity, GoalListRow } from '../goal.ts'
import { goalPercent, goalStatusBucket, milestoneCountLabel, type PaceForecast } from '../goalRules.ts'
import type { GoalPerson } from '../people/goalPeople.ts'
import styles from './GoalSidePanel.module.css'
import { Logbook } from './Logbook.tsx'
import { PeopleSection, type SharingPanelState } from './PeopleSection.tsx'

type GoalSidePanelProps = {
  readonly goal: GoalListRow
  readonly pace: PaceForecast | null
  readonly habits: readonly HabitWithStats[]
  readonly notes: readonly LinkedNote[]
  /** Me first. */
  readonly people: readonly GoalPerson[]
  /** Null while Grove cannot be used. */
  readonly sharing: SharingPanelState | null
  readonly activity: readonly GoalActivity[]
  readonly onOpenHabit: (id: string) => void
  readonly onGoToHabits: () => void
  readonly onOpenNote: (id: string) => void
  readonly onNewNote: () => void
}

export const paceVerdictLines = {
  ahead: { tone: 'good', line: 'ahead of your target' },
  'on-track': { tone: 'good', line: 'right on your target' },
  behind: { tone: 'warn', line: 'later than your target. Fewer steps, or a new date?' },
  'no-target': { tone: 'neutral', line: '' },
} as const satisfies Record<PaceForecast['verdict'], object>

function Pace({ pace }: { readonly pace: PaceForecast | null }) {
  if (!pace) return <p className={styles.pace}>Finish a few steps and a pace forecast appears here.</p>
  const { tone, line } = paceVerdictLines[pace.verdict]
  return (
    <p className={styles.pace} data-tone={tone}>
      At this pace: about <b>{format(pace.eta, 'MMM d, yyyy')}</b>
      {line ? `, ${line}` : '.'}
    </p>
  )
}

function habitState({ completedToday, streak }: HabitWithStats): string {
  if (completedToday) return 'Done today'
  return streak > 0 ? `${streak}-day streak` : 'Today'
}

/** All that belongs to a goal beside its road. */
export function GoalSidePanel(props: GoalSidePanelProps) {
  const { goal, habits, notes } = props
  const percent = goalPercent(goal)
  // Far down the page, and long.
  const showLogbook = usePainted()
  return (
    <Card as="aside" className={styles.panel} padding="none">
      <Section level={3} title="Progress">
        <div className={styles.number}>
          <strong>{percent}%</strong>
          <span>{milestoneCountLabel(goal.completed_phases, goal.total_phases)}</span>
        </div>
        <ProgressBar label="Progress" value={percent} max={100} />
        <dl className={styles.counts}>
          <dt>Milestones</dt>
          <dd>
            {goal.completed_phases} / {goal.total_phases}
          </dd>
          <dt>Steps</dt>
          <dd>
            {goal.done_steps} / {goal.total_steps}
          </dd>
        </dl>
        {goalStatusBucket(goal) !== 'achieved' && <Pace pace={props.pace} />}
      </Section>

      <Section level={3} title="Supporting habits">
        {habits.length === 0 ? (
          <p className={styles.empty}>
            Big goals are built by small daily habits. Link one from the habit builder.
          </p>
        ) : (
          <ul>
            {habits.map((habit) => (
              <li key={habit.id}>
                <button type="button" className={styles.item} onClick={() => props.onOpenHabit(habit.id)}>
                  <HabitGlyph emoji={habit.emoji} size={16} />
                  <span className={styles.name}>{habit.title}</span>
                  <small data-done={habit.completedToday || undefined}>{habitState(habit)}</small>
                </button>
              </li>
            ))}
          </ul>
        )}
        <Button size="sm" onClick={props.onGoToHabits}>
          Go to Habits
        </Button>
      </Section>

      <Section level={3} title="Notes">
        {notes.length === 0 ? (
          <p className={styles.empty}>Research, ideas and meeting notes for this goal live here.</p>
        ) : (
          <ul>
            {notes.map((note) => (
              <li key={note.id}>
                <button type="button" className={styles.item} onClick={() => props.onOpenNote(note.id)}>
                  <EmojiIcon e="📝" size={16} />
                  <span className={styles.name}>{note.title || 'Untitled'}</span>
                </button>
              </li>
            ))}
          </ul>
        )}
        <Button size="sm" onClick={props.onNewNote}>
          New note for this goal
        </Button>
      </Section>

      <PeopleSection people={props.people} sharing={props.sharing} />
      {showLogbook && <Logbook activity={props.activity} people={props.people} />}
    </Card>
  )
}
