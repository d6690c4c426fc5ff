import { dailyPrompts } from './dailyPrompts.ts'

export type DiaryEntryType = 'free' | 'prompt' | 'gratitude' | 'evening' | 'checkin'

export type MoodLevel = {
  readonly score: number
  readonly label: string
  readonly emoji: string
  readonly color: string
}

export const moodScale: readonly MoodLevel[] = [
  { score: 1, label: 'Awful', emoji: '😞', color: '#7b83d9' },
  { score: 2, label: 'Low', emoji: '🙁', color: '#5ea6dd' },
  { score: 3, label: 'Okay', emoji: '😐', color: '#9aa3b2' },
  { score: 4, label: 'Good', emoji: '🙂', color: '#6cc98a' },
  { score: 5, label: 'Great', emoji: '😄', color: '#f2bf4b' },
]

/** The nearest mood of a score; the mean of a day is one too. */
export const moodFor = (score: number | null | undefined): MoodLevel | undefined =>
  moodScale.find((level) => level.score === Math.round(Number(score)))

export const feelings = {
  pleasant: [
    'grateful',
    'calm',
    'content',
    'proud',
    'excited',
    'hopeful',
    'loved',
    'inspired',
    'relieved',
    'playful',
    'confident',
    'peaceful',
  ],
  unpleasant: [
    'anxious',
    'stressed',
    'sad',
    'lonely',
    'angry',
    'tired',
    'overwhelmed',
    'frustrated',
    'bored',
    'guilty',
    'jealous',
    'insecure',
  ],
} as const satisfies Record<string, readonly string[]>

export const suggestedTags: readonly string[] = [
  'sleep',
  'work',
  'study',
  'exercise',
  'friends',
  'family',
  'partner',
  'health',
  'weather',
  'food',
  'hobby',
  'rest',
  'nature',
  'money',
]

export type EntryType = {
  readonly id: DiaryEntryType
  readonly emoji: string
  readonly label: string
  readonly hint: string
}

export const entryTypes: readonly EntryType[] = [
  { id: 'free', emoji: '✍️', label: 'Free write', hint: 'Whatever is on your mind' },
  { id: 'prompt', emoji: '💭', label: 'Daily prompt', hint: 'One question to start you off' },
  { id: 'gratitude', emoji: '🙏', label: 'Gratitude', hint: 'Three good things, and why' },
  { id: 'evening', emoji: '🌙', label: 'Evening review', hint: 'Went well · learned · tomorrow' },
  { id: 'checkin', emoji: '⚡', label: 'Quick check-in', hint: '10 seconds: mood and a few words' },
]

export const entryTypeOf = (id: string): EntryType =>
  entryTypes.find((type) => type.id === id) ?? entryTypes[0]!

/** What a new entry begins with. An entry whose text still is its template's counts as untouched. */
export const entryTemplates: Readonly<Record<DiaryEntryType, string>> = {
  free: '',
  prompt: '',
  gratitude: `<h3>Three good things</h3>${[1, 2, 3]
    .map((n) => `<p><strong>${n}.</strong>&nbsp;</p><p><em>Why it happened:</em>&nbsp;</p>`)
    .join('')}`,
  evening: ['What went well', 'What I learned', 'One thing for tomorrow']
    .map((heading) => `<h3>${heading}</h3><p></p>`)
    .join(''),
  checkin: '',
}

const placeholders: Partial<Record<DiaryEntryType, string>> = {
  prompt: 'Start anywhere. A sentence is enough.',
  gratitude: 'Small things count: a warm cup of tea, a kind message…',
  evening: 'A few lines for each is plenty.',
}
export const placeholderOf = (type: DiaryEntryType): string =>
  placeholders[type] ?? 'Write whatever is on your mind. Nobody else will read this.'

export const starterEmoji: readonly string[] = [
  '🌸',
  '🌈',
  '⭐',
  '☕',
  '📚',
  '🎧',
  '🌙',
  '☀️',
  '🍀',
  '💖',
  '🔥',
  '🎉',
  '🐱',
  '🐶',
  '🍰',
  '🌊',
  '🏔️',
  '✈️',
  '🎨',
  '💪',
]

/** The same for a day on every PC. Seven steps a press visit every prompt before one comes again. */
export function promptOfDay(day: string, presses = 0): string {
  const folded = day.split('-').reduce((value, part) => value * 31 + Number(part), 17)
  return dailyPrompts[(folded + presses * 7) % dailyPrompts.length]!
}

/** The one that follows among the questions of a day, also when the entry was left and opened again. */
export const promptBehind = (day: string, prompt: string): string =>
  promptOfDay(day, dailyPrompts.findIndex((_, presses) => promptOfDay(day, presses) === prompt) + 1)
