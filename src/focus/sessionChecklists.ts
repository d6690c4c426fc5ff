import type { SessionType } from '@/timer/timerTypes.ts'

type Checklist = {
  readonly title: string
  readonly intro: string
  readonly items: readonly { readonly emoji: string; readonly lead: string; readonly rest: string }[]
  readonly start: string
}

/** What the user reads before a session begins. */
export const sessionChecklists: Readonly<Record<SessionType, Checklist>> = {
  focus: {
    title: 'Before you start',
    intro: 'Set the stage for deep work:',
    items: [
      { emoji: '🔕', lead: 'Silence your phone', rest: 'or place it in another room.' },
      { emoji: '🌬️', lead: 'Take a deep breath', rest: 'if you feel stuck or distracted.' },
      { emoji: '📵', lead: 'No social media', rest: 'until the timer ends.' },
      { emoji: '💧', lead: 'Keep water nearby', rest: 'to stay hydrated.' },
    ],
    start: "I'm ready to focus",
  },
  shortBreak: {
    title: 'Break time',
    intro: 'A quick recharge:',
    items: [
      { emoji: '🚶', lead: 'Stand up and stretch', rest: 'for a minute.' },
      { emoji: '👀', lead: 'Look away from the screen', rest: 'and rest your eyes.' },
      { emoji: '💧', lead: 'Grab some water', rest: 'and hydrate.' },
    ],
    start: 'Start break',
  },
  longBreak: {
    title: 'Long break',
    intro: "You've earned it. Make the most of it:",
    items: [
      { emoji: '🚶', lead: 'Take a walk', rest: 'outside if you can.' },
      { emoji: '🍎', lead: 'Have a healthy snack', rest: 'to refuel.' },
      { emoji: '💬', lead: 'Talk to someone', rest: 'or call a friend.' },
      { emoji: '📵', lead: 'Avoid social media', rest: 'and truly disconnect.' },
    ],
    start: 'Start break',
  },
}
