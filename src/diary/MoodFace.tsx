import { moodFor } from './diaryWords.ts'

const mouths: Readonly<Record<number, string>> = {
  1: 'M8 17q4-4.5 8 0',
  2: 'M8.5 16.200q3.5-2.2 7 0',
  3: 'M8.5 15.500h7',
  4: 'M8.3 14.500q3.7 2.8 7.4 0',
  5: 'M7.5 13.800q4.5 6 9 0z',
}

/** A mood as a face in its colour. Means are shown as the nearest mood. */
export function MoodFace({
  score,
  size = 20,
  isNamed = false,
}: {
  readonly score: number
  readonly size?: number
  /** The mood's name stands beside it. */
  readonly isNamed?: boolean
}) {
  const mood = moodFor(score)
  if (!mood) return null
  return (
    <svg
      viewBox="0 0 24 24"
      width={size}
      height={size}
      {...(isNamed ? { 'aria-hidden': true } : { role: 'img', 'aria-label': mood.label })}
    >
      <circle cx="12" cy="12" r="11" fill={mood.color} />
      <g fill="none" stroke="#33291f" strokeWidth="1.7" strokeLinecap="round" strokeLinejoin="round">
        <path d="M8.5 9.500v.8M15.5 9.500v.8" strokeWidth="2.2" />
        <path d={mouths[mood.score]} fill={mood.score === 5 ? '#33291f' : 'none'} />
      </g>
    </svg>
  )
}
