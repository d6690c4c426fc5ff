import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { ProgressRing } from '@/ui/controls/Progress.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { minutesLabel, type ShowUpWeek } from '../dayCycle.ts'
import styles from './FocusRingCard.module.css'

const longestGoalHours = 12

type FocusRingCardProps = {
  /** Focused today. */
  readonly minutes: number
  readonly goalHours: number
  readonly week: ShowUpWeek
  readonly onGoal: (hours: number) => void
}

function encouragement(minutes: number, goalMinutes: number): readonly [string, string] {
  if (minutes >= goalMinutes)
    return ['Daily focus goal reached', 'Anything more is a bonus. Rest counts too.']
  if (minutes === 0) return ['No focus yet today', 'One 25-minute session is a great start.']
  return [`${minutesLabel(goalMinutes - minutes)} to your goal`, 'Steady beats intense.']
}

/** How far today's focus has come, and the days of the week on which the user was there. */
export function FocusRingCard({ minutes, goalHours, week, onGoal }: FocusRingCardProps) {
  const [isEditing, setEditing] = useState(false)
  const goalMinutes = Math.max(1, goalHours * 60)
  const [title, text] = encouragement(minutes, goalMinutes)
  return (
    <>
      <div className={`row ${styles.today}`}>
        <ProgressRing
          size={84}
          stroke={8}
          value={minutes}
          max={goalMinutes}
          label={`${minutes} of ${Math.round(goalMinutes)} minutes focused today`}
        >
          <span className={styles.minutes}>
            <b>{minutesLabel(minutes)}</b>
            <small>of {minutesLabel(goalMinutes)}</small>
          </span>
        </ProgressRing>
        <div className={`grow ${styles.words}`}>
          <h3>{title}</h3>
          <p>{text}</p>
          {isEditing ? (
            <GoalEditor
              hours={goalHours}
              onSave={(hours) => {
                if (hours > 0) onGoal(Math.min(longestGoalHours, hours))
                setEditing(false)
              }}
            />
          ) : (
            <Button size="sm" variant="quiet" className={styles.change} onClick={() => setEditing(true)}>
              Change goal
            </Button>
          )}
        </div>
      </div>
      <Week week={week} />
    </>
  )
}

function GoalEditor({
  hours,
  onSave,
}: {
  readonly hours: number
  /** 0 for what is no number. */
  readonly onSave: (hours: number) => void
}) {
  const [text, setText] = useState(String(hours))
  return (
    <form
      noValidate
      className={styles.editor}
      onSubmit={(event) => {
        event.preventDefault()
        onSave(Number(text) || 0)
      }}
    >
      <TextInput
        type="number"
        size="sm"
        min={0.5}
        max={longestGoalHours}
        step={0.5}
        autoFocus
        aria-label="Daily focus goal in hours"
        suffix="hours"
        value={text}
        onChange={setText}
      />
      <Button type="submit" size="sm" variant="soft">
        Save
      </Button>
    </form>
  )
}

const Week = ({ week: { days, count, elapsed } }: { readonly week: ShowUpWeek }) => (
  <div className={`row hint ${styles.week}`}>
    <p>
      Showed up {count} of {elapsed} {elapsed === 1 ? 'day' : 'days'} this week
    </p>
    <ol>
      {days.map(({ key, label, long, showed, isToday, future }) => {
        const words = `${long}: ${future ? 'still ahead' : showed ? 'you showed up' : isToday ? 'still open' : 'a rest day'}`
        return (
          <li
            key={key}
            title={words}
            data-showed={showed || undefined}
            data-today={isToday || undefined}
            data-future={future || undefined}
          >
            <span aria-hidden="true">{label}</span>
            <span className="visually-hidden">{words}</span>
          </li>
        )
      })}
    </ol>
  </div>
)
