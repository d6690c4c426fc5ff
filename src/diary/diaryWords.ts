export type MoodLevel = { readonly score: number; readonly label: string; readonly emoji: string }

export const moodScale: readonly MoodLevel[] = [
  { score: 1, label: 'Awful', emoji: '😞' },
  { score: 2, label: 'Low', emoji: '🙁' },
  { score: 3, label: 'Okay', emoji: '😐' },
  { score: 4, label: 'Good', emoji: '🙂' },
  { score: 5, label: 'Great', emoji: '😄' },
]

/** The nearest mood of a score; the mean of a day is one too. */
export const moodFor = (score: number | null | undefined): MoodLevel | undefined =>
  moodScale.find((level) => level.score === Math.round(Number(score)))

/** What a new entry begins with. */
export const entryTemplates = {
  evening: ['What went well', 'What I learned', 'One thing for tomorrow']
    .map((heading) => `<h3>${heading}</h3><p></p>`)
    .join(''),
} as const
