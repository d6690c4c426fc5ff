import type { ItemColor } from '@/ui/theme/itemColors.ts'

export const practiceIds = [
  'sigh',
  'box',
  '478',
  'eyes',
  'stretch',
  'ground',
  'gratitude',
  'water',
  'walk',
] as const
/** Also what the wellness log and the rewards call it. */
export type PracticeId = (typeof practiceIds)[number]

export type BreathPhase = {
  readonly label: string
  /** Whole seconds. */
  readonly s: number
  /** Size of the breathing circle at the end of the phase; 1 is full. */
  readonly scale: number
}
export type PracticeStep = { readonly emoji: string; readonly text: string }
export type TimedStep = PracticeStep & { readonly s: number }

export type Practice = {
  readonly id: PracticeId
  readonly emoji: string
  readonly title: string
  /** What it is good for, in a word or two. */
  readonly group: string
  readonly why: string
  /** As the user is told; how long it really takes is `practiceSeconds`. */
  readonly minutes: number
  readonly color: ItemColor
} & (
  | { readonly type: 'breath'; readonly cycles: number; readonly phases: readonly BreathPhase[] }
  | { readonly type: 'steps'; readonly steps: readonly TimedStep[] }
  /** The user goes on by hand. */
  | { readonly type: 'paced'; readonly steps: readonly PracticeStep[] }
  | { readonly type: 'gratitude' }
)

export const wellnessPractices: Readonly<Record<PracticeId, Practice>> = {
  sigh: {
    id: 'sigh',
    emoji: '😮\u200D💨',
    title: 'Physiological sigh',
    group: 'Calm down fast',
    why: 'Two inhales, one long exhale. The quickest known way to lower stress in real time.',
    minutes: 1,
    color: 'teal',
    type: 'breath',
    cycles: 6,
    phases: [
      { label: 'Inhale through your nose', s: 2, scale: 0.85 },
      { label: 'Top up: one more short inhale', s: 1, scale: 1 },
      { label: 'Long, slow exhale through your mouth', s: 6, scale: 0.35 },
    ],
  },
  box: {
    id: 'box',
    emoji: '🟦',
    title: 'Box breathing',
    group: 'Steady yourself',
    why: 'Equal counts in, hold, out, hold. Used by pilots and athletes to stay steady under pressure.',
    minutes: 2,
    color: 'blue',
    type: 'breath',
    cycles: 6,
    phases: [
      { label: 'Breathe in', s: 4, scale: 1 },
      { label: 'Hold', s: 4, scale: 1 },
      { label: 'Breathe out', s: 4, scale: 0.35 },
      { label: 'Hold', s: 4, scale: 0.35 },
    ],
  },
  '478': {
    id: '478',
    emoji: '🌙',
    title: '4-7-8 breathing',
    group: 'Wind down',
    why: 'A long exhale slows the heart. Good before sleep or after a hard moment.',
    minutes: 2,
    color: 'violet',
    type: 'breath',
    cycles: 4,
    phases: [
      { label: 'Breathe in through your nose', s: 4, scale: 1 },
      { label: 'Hold', s: 7, scale: 1 },
      { label: 'Breathe out slowly through your mouth', s: 8, scale: 0.35 },
    ],
  },
  eyes: {
    id: 'eyes',
    emoji: '👀',
    title: 'Eye rest',
    group: 'Screen break',
    why: 'The 20-20-20 rule: looking far away relaxes the focusing muscles that screens keep tense.',
    minutes: 2,
    color: 'green',
    type: 'steps',
    steps: [
      {
        emoji: '🔭',
        text: 'Look at something far away, 6 meters or more. Out of a window is perfect.',
        s: 20,
      },
      { emoji: '😌', text: 'Blink slowly, ten times. Let your eyes get wet again.', s: 15 },
      { emoji: '🔄', text: 'Roll your eyes in slow circles. Then the other way.', s: 20 },
      {
        emoji: '🤲',
        text: 'Rub your palms warm and cup them over your closed eyes. Rest in the dark.',
        s: 30,
      },
      { emoji: '🌳', text: 'Look far away once more, and notice the details.', s: 20 },
    ],
  },
  stretch: {
    id: 'stretch',
    emoji: '🙆',
    title: 'Desk stretch',
    group: 'Move a little',
    why: 'Sitting still tightens the neck, shoulders and wrists. Two minutes of movement undoes a lot.',
    minutes: 2,
    color: 'amber',
    type: 'steps',
    steps: [
      { emoji: '↙\uFE0F', text: 'Tilt your head gently toward your left shoulder. Breathe.', s: 15 },
      { emoji: '↘\uFE0F', text: 'Now toward your right shoulder.', s: 15 },
      { emoji: '🔁', text: 'Roll your shoulders backwards, slowly, five times.', s: 20 },
      {
        emoji: '✋',
        text: 'Arm straight, palm out, gently pull your fingers back. Then the other hand.',
        s: 25,
      },
      {
        emoji: '🌀',
        text: 'Sit tall and twist to the left, hand on the chair. Then to the right.',
        s: 25,
      },
      { emoji: '🙌', text: 'Stand up and reach for the ceiling. Long and tall.', s: 15 },
    ],
  },
  ground: {
    id: 'ground',
    emoji: '🖐\uFE0F',
    title: '5-4-3-2-1 grounding',
    group: 'When anxious',
    why: 'Naming what your senses notice pulls attention out of worry and into the present.',
    minutes: 2,
    color: 'rose',
    type: 'paced',
    steps: [
      { emoji: '👁\uFE0F', text: 'Name 5 things you can see.' },
      { emoji: '✋', text: 'Name 4 things you can feel: your feet, the chair, the air…' },
      { emoji: '👂', text: 'Name 3 things you can hear.' },
      { emoji: '👃', text: 'Name 2 things you can smell.' },
      { emoji: '👅', text: 'Name 1 thing you can taste.' },
    ],
  },
  gratitude: {
    id: 'gratitude',
    emoji: '🙏',
    title: 'One good thing',
    group: 'Lift your mood',
    why: 'Noticing one good thing trains your attention toward what is working.',
    minutes: 1,
    color: 'coral',
    type: 'gratitude',
  },
  water: {
    id: 'water',
    emoji: '💧',
    title: 'Water break',
    group: 'Screen break',
    why: 'Even mild dehydration dulls focus.',
    minutes: 1,
    color: 'blue',
    type: 'steps',
    steps: [{ emoji: '🚰', text: 'Get up and drink a full glass of water. Slowly.', s: 45 }],
  },
  walk: {
    id: 'walk',
    emoji: '🚶',
    title: 'Short walk',
    group: 'Screen break',
    why: 'A short walk restores attention better than scrolling.',
    minutes: 2,
    color: 'green',
    type: 'steps',
    steps: [
      {
        emoji: '🚶',
        text: 'Stand up and walk around for two minutes. Look out of a window if you can.',
        s: 120,
      },
    ],
  },
}

/** Ids also arrive in addresses, where anything can be written. */
export function practiceOf(id: string | null): Practice | null {
  return practiceIds.includes(id as PracticeId) ? wellnessPractices[id as PracticeId] : null
}

export const calmPractices: readonly PracticeId[] = [
  'sigh',
  'box',
  '478',
  'eyes',
  'stretch',
  'ground',
  'gratitude',
]

/** Break reminders suggest these in turn. */
export const breakRotation = ['eyes', 'stretch', 'water', 'walk'] as const satisfies readonly PracticeId[]

const total = (parts: readonly { readonly s: number }[]) => parts.reduce((sum, { s }) => sum + s, 0)

export function practiceSeconds(practice: Practice): number {
  if (practice.type === 'breath') return practice.cycles * total(practice.phases)
  return practice.type === 'steps' ? total(practice.steps) : practice.minutes * 60
}
