import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Play } from '@/ui/icons/icons.tsx'
import { wellnessPractices, type Practice } from '../practices/practices.ts'
import styles from './CheckInCard.module.css'
import {
  energyLevels,
  stressLevels,
  suggestPractice,
  type Energy,
  type Stress,
  type WellnessCheckin,
} from './checkIn.ts'

type Level<T> = { readonly id: T; readonly label: string; readonly emoji: string }

/** One thing to say of oneself, as a row of answers. */
export function Question<T extends string>({
  label,
  levels,
  value,
  onChoose,
}: {
  readonly label: string
  readonly levels: readonly Level<T>[]
  readonly value: T | null
  readonly onChoose: (value: T) => void
}) {
  return (
    <div className={styles.question}>
      <h2 aria-hidden className="hint">
        {label}
      </h2>
      <Segmented<T | ''>
        label={label}
        fullWidth
        value={value ?? ''}
        options={levels.map((level) => ({
          value: level.id,
          label: level.label,
          icon: <EmojiIcon e={level.emoji} size={16} />,
        }))}
        onChange={(id) => id && onChoose(id)}
      />
    </div>
  )
}

type CheckInProps = {
  readonly checkin: WellnessCheckin
  readonly onChoose: (answer: { readonly energy: Energy } | { readonly stress: Stress }) => void
  readonly onStart: (practice: Practice) => void
}

/** Two questions, and one small thing that fits the answers. */
export function CheckInCard({ checkin, onChoose, onStart }: CheckInProps) {
  const { energy, stress } = checkin
  const suggestion = energy && stress ? suggestPractice(energy, stress) : null
  const practice = suggestion && wellnessPractices[suggestion.id]
  return (
    <Card as="section" padding="none" aria-label="Check-in" className={styles.card}>
      <div className={styles.questions}>
        <Question
          label="Energy"
          levels={energyLevels}
          value={energy}
          onChoose={(level) => onChoose({ energy: level })}
        />
        <Question
          label="Stress"
          levels={stressLevels}
          value={stress}
          onChoose={(level) => onChoose({ stress: level })}
        />
      </div>
      {suggestion && practice ? (
        <div className={styles.suggestion} data-hue={practice.color} aria-live="polite">
          <span className={`centred ${styles.picture}`}>
            <EmojiIcon e={practice.emoji} size={22} />
          </span>
          <div>
            <p className={styles.kicker}>Try this · {practice.minutes} min</p>
            <h3>{practice.title}</h3>
            <p>{suggestion.why}</p>
          </div>
          <Button variant="primary" icon={Play} onClick={() => onStart(practice)}>
            Start
          </Button>
        </div>
      ) : (
        <p className={styles.invitation}>Tap how you feel, and you&apos;ll get one small thing that helps.</p>
      )}
    </Card>
  )
}
