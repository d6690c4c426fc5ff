/*
 * Shows the day's wellness figures as a short list with one encouraging sentence below. The counts
 * and the mood come in from the caller and nothing is stored here. `restNote` picks the sentence
 * from breaks and focus time alone, so the mood has no say in it.
 */
import { formatMinutes } from '@/dates/dates.ts'
import type { MoodLevel } from '@/diary/diaryWords.ts'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import type { WellnessToday } from '../wellnessService.ts'
import styles from './TodayFigures.module.css'

const manyFocusMinutes = 120

/**
 * A single guided break wins over any amount of focus. Without one, 119 minutes still get the mild
 * sentence and 120 get the nudge.
 */
function restNote({ breaks, focusMinutes }: WellnessToday): string {
  if (breaks > 0) return 'Rest is part of the work. Nicely done.'
  return focusMinutes >= manyFocusMinutes
    ? 'Lots of focus and no guided break yet. Your eyes would like one.'
    : 'Small breaks keep your attention fresh.'
}

// Those of the focus timer are not among them: nothing notes them.
const plural = (count: number) => (count === 1 ? '' : 's')

export function TodayFigures({
  today,
  mood,
}: {
  readonly today: WellnessToday
  readonly mood: MoodLevel | null
}) {
  // Labels double as React keys, so the four must differ. A count of 1 gives "guided break today",
  // while 0 and 2 give "guided breaks today".
  const figures = [
    { value: today.breaks, label: `guided break${plural(today.breaks)} today` },
    { value: today.practices, label: `calm practice${plural(today.practices)}` },
    { value: formatMinutes(today.focusMinutes), label: 'focused' },
    mood
      ? { value: <EmojiIcon e={mood.emoji} size={26} />, label: `Diary: ${mood.label.toLowerCase()}` }
      : { value: '–', label: 'no Diary mood yet' },
  ]
  return (
    <section aria-label="Today" className={styles.today}>
      <ul className={styles.figures}>
        {figures.map(({ value, label }) => (
          <li key={label}>
            <b className="centred name">{value}</b>
            <span className="hint">{label}</span>
          </li>
        ))}
      </ul>
      <p className="hint">{restNote(today)}</p>
    </section>
  )
}
