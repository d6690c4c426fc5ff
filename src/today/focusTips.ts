import { dayMs } from '@/dates/milliseconds.ts'

/** The tip of a day is picked by its place in this list. */
export const focusTips: readonly string[] = [
  'Start with just two minutes of it. Starting is the hard part.',
  'Make the first step so small that you cannot say no to it.',
  'One thing at a time. The others are safe on their list.',
  'Close every tab that belongs to some other task.',
  'Leave your phone in another room. Out of sight, out of mind.',
  'Silence your phone until the session is over.',
  "Choose tomorrow's first task tonight. The morning starts itself.",
  'Lay out tonight what you need for the first task tomorrow.',
  'Take the break when it comes. Rest is part of the work.',
  'On a break, look out of the window instead of at another screen.',
  'Stuck for a while? Step away for five minutes, then look again.',
  'A thought pulls at you? Write it down, then carry on.',
  'Tell a distraction "Not now, but later." Then put it on a list.',
  'Fill a glass of water before you sit down to work.',
  'Stand up and stretch between two sessions.',
  'Clear the desk until only one task is left on it.',
  'Before you begin, say in one sentence what done looks like.',
  'Go at a pace that you could keep up tomorrow as well.',
  'A slow day still counts. Be as kind to yourself as to a friend.',
  'Finish one small thing today, all the way to the end.',
]

/** Steps to the next tip at local midnight. */
export function tipOfTheDay(now: Date = new Date()): string {
  const day = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate()) / dayMs
  const count = focusTips.length
  return focusTips[((day % count) + count) % count]!
}
